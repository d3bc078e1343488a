using System.Reflection;

namespace CheckContent;

/// <summary>The rows that code asks for by number are there, and every species has its name in code.</summary>
sealed class NamedRowRules : IRules
{
    const string Why = "which the game asks for";

    /// <summary>Music and ambience; weather; the guardian; doors; the player; the interface; splashes; blink; drops.</summary>
    static readonly int[] Sounds =
    [
        6, 7, 23, 25, .. Enumerable.Range(46, 7), 54, 55, 56, 57, .. Enumerable.Range(82, 9), 14, 15, 103, 104, 163, 164,
        13, 58, 114, 116, 118, 165, 166, 156, 157, 183, 184, 185, 187, 188, 189, 192, 225,
    ];

    /// <summary>The wind pill; the arrow's trail; blink; splashes.</summary>
    static readonly int[] Effects = [22, 24, 29, 30, 59, 60, .. Enumerable.Range(300, 6)];

    /// <summary>The archers' arrow, the ghosts' shot, and the one that lives a minute.</summary>
    static readonly int[] Bullets = [300000, 300001, 300055];

    /// <summary>Book, scroll, statue, life branch, petrification.</summary>
    static readonly int[] Items = [40000093, 40000094, 40000999, 50000023, 60000043];

    /// <summary>Obsidian, sand, the tombstone, baobab, the four rune stones, the stone of recall, the stable.</summary>
    static readonly int[] Tiles = [110015, 140000, 230000, 30048, 240001, 240003, 240005, 240007, 200016, 200012];

    /// <summary>Stone, platform, beehive, skull, ghoul head, door, trapdoor, and what the fortress is known by.</summary>
    static readonly int[] TilesWithMeaning =
        [20000, 100000, 150000, 190018, 190020, 210000, 210005, 100006, 100007, 100008, 110017, 180008, 190009, 250000];

    /// <summary>Older account files are brought up to date by these.</summary>
    static readonly int[] Achievements = [1002, 1028];

    public void Check(Inspection content)
    {
        Keys.Of(content, "AudioData").MustHold(content, Why, Sounds);
        Keys.Of(content, "EffectData").MustHold(content, Why, Effects);
        Keys.Of(content, "BulletData").MustHold(content, Why, Bullets);
        Keys.OfTiles(content).MustHold(content, Why, [.. Tiles, .. TilesWithMeaning]);
        Keys.Of(content, "AchievementData").MustHold(content, Why, Achievements);
        Keys.Of(content, "MagicData").MustHold(content, "which rune stones teach",
            Enum.GetValues<MagicData.ElementType>().SelectMany(TileActivateInteractiveEvent.GetRuneStoneMagicIds));
        Keys.Of(content, "ItemData").Or(Keys.OfTiles(content)).MustHold(content, Why,
            [.. Items, .. NamedIn(typeof(ItemIDConst))]);
        CheckSpecies(content);
        Keys.Of(content, "BiomeData").MustHold(content, Why,
            Enum.GetValues<BiomeType>().Select(biome => (int)biome));
        Keys.Of(content, "TagData").MustHold(content, Why,
            Enum.GetValues<ItemData.ItemTagType>().Skip(1).Select(tag => (int)tag));
        Keys.Of(content, "BuffData").MustHold(content, Why, (int)BuffId.FrogSuit, (int)BuffId.BeekeeperSuit,
            (int)BuffId.GhoulSuit);
        content.Require(content.Rows("PlayerData").Count == 1, "PlayerData", "must have exactly one row");
    }

    /// <summary>The tests that each kind must pass know it by its constant.</summary>
    static void CheckSpecies(Inspection content)
    {
        var named = new Keys(nameof(CreatureIDConst), [.. NamedIn(typeof(CreatureIDConst))]);
        Keys.Of(content, "CreatureData").MustHold(content, Why, named.Ids);
        content.ForEachRow("CreatureData", row => named.Resolve(content, row["id"]));
    }

    /// <summary>Without the ends of the id ranges.</summary>
    static IEnumerable<int> NamedIn(Type constants) => constants.GetFields(BindingFlags.Public | BindingFlags.Static)
        .Where(field => !field.Name.EndsWith("_FIRST") && !field.Name.EndsWith("_LAST"))
        .Select(field => (int)field.GetRawConstantValue()!);
}
