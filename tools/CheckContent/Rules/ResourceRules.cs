using System.Xml.Linq;
using Engine.Resources;

namespace CheckContent;

/// <summary>Every picture, sound, effect and figure that a table names is there.</summary>
sealed class ResourceRules : IRules
{
    static readonly (string Table, string Column)[] Icons =
    [
        ("ItemData", "icon"), ("TagData", "icon"), ("BuffData", "iconUrl"), ("CreatureData", "petrifyIcon"),
        ("CraftingTagData", "icon"), ("AlchemyTagData", "icon"), ("LvShopData", "icon"), ("MatShopData", "icon"),
        ("QuestTaskData", "icon"), ("AchievementData", "icon"), ("CollectionData", "icon"), ("CollectionData", "lockedIcon"),
        ("CollectionRewardData", "icon"),
    ];

    public void Check(Inspection content)
    {
        foreach (var (table, column) in Icons)
            content.ForEachRow(table, row =>
            {
                string atlas = row.Optional("iconAtlas") is { IsBlank: false } named ? named.Text : AtlasName.Item;
                if (row.Optional(column) is { IsBlank: false } icon) RequireFile(content, icon, $"{atlas}/{icon.Text}.png");
            });
        CheckSounds(content);
        CheckEffects(content);
        CheckFigures(content);
    }

    static void CheckSounds(Inspection content)
    {
        content.ForEach<AudioData>((sound, row) =>
        {
            content.Require(sound.AudioUrl.Clips.Count > 0, row["audioUrl"], "is empty");
            foreach (string clip in sound.AudioUrl.Clips)
                RequireFile(content, row["audioUrl"], sound.ResourcePathOf(clip) + ".opus");
        });
        content.ForEach<MagicData>((magic, row) =>
        {
            foreach (string clip in magic.CastAudioUrl.Clips)
                RequireFile(content, row["castAudio"], $"{SoundList.Folder}{clip}.opus");
        });
    }

    static void CheckEffects(Inspection content)
    {
        var effects = NamesIn("effects", "effect");
        content.ForEachRow("EffectData", row => RequireEffect(row["prefabUrl"]));
        content.ForEachRow("CreatureDeathFxCatalog", row =>
        {
            foreach (string column in row.Columns.Except(["id"])) RequireEffect(row[column]);
        });

        void RequireEffect(TableCell name) =>
            content.Require(name.IsBlank || effects.Contains(name.Text), name, $"there is no effect \"{name.Text}\"");
    }

    static void CheckFigures(Inspection content)
    {
        var slots = NamesIn("figures/rigs", "slot");
        content.ForEach<CreatureData>((creature, row) =>
            RequireFile(content, row.Optional("petrifyIcon"),
                $"{AtlasName.Item}/{creature.PetrifyIcon.Replace(" Statue", "")}.png"));

        var items = content.Table<ItemData>();
        content.ForEach<EquipmentData>((gear, row) =>
        {
            content.Require(gear.SpineSlotPaths.All(slots.Contains), row["spineSlotPath"], "there is no such slot");
            foreach (string folder in gear.SpineImagePaths)
                RequireFile(content, row["name"], $"figures/player/{folder}{gear.Name}.png");
            if (items[gear.Id] is { Tag: ItemData.ItemTagType.Weapon } weapon)
                RequireFile(content, row["prefabUrl"], $"figures/player/Weapon/{weapon.Icon}.png");
        });
    }

    static void RequireFile(Inspection content, TableCell cell, string resourcePath)
    {
        string file = Assets.Resolve(resourcePath);
        content.Require(File.Exists(ContentFolder.PathOf(file)), cell, $"there is no file \"{file}\"");
    }

    static HashSet<string> NamesIn(string folder, XName element) =>
    [
        .. Directory.EnumerateFiles(ContentFolder.PathOf(folder), "*.xml")
            .SelectMany(file => XmlFile.Load(file).Descendants(element))
            .Select(node => (string?)node.Attribute("name") ?? ""),
    ];
}
