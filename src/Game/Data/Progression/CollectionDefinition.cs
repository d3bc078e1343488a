namespace Thornveil;

public enum CollectionCategory { Tile = 1, Wall, Placement, Plant, Material, Alchemical, Food, Equipment, Creature }

/// <summary>An entry of the encyclopedia. Without a name, description or icon it uses its item's or creature's.</summary>
/// <param name="ItemIds">Finding any of them unlocks it. For a creature they are creature ids.</param>
public sealed record CollectionDefinition(
    int Id, int[] ItemIds, CollectionCategory Category, int Sort, string Name, string Desc, string IconAtlas, string Icon,
    string LockedIcon, bool ShowSource, bool CountProgress, bool ShowInList, bool Enable, int Version)
{
    public const string CreatureHint = "击败后收录图鉴。";

    static readonly string[] CategoryNames = ["方块", "背景墙", "放置物", "植物", "材料", "炼金物", "食物", "装备", "生物"];

    public int MainItemId => ItemIds.FirstOrDefault();
    public bool IsCreature => Category == CollectionCategory.Creature;

    /// <summary>It counts towards the rewards.</summary>
    public bool IsCounted => Enable && ShowInList && CountProgress;

    public string DisplayName => IsCreature
        ? FirstOf(Name, ConfigSafe.GetCreatureDisplayName(MainItemId), $"生物 {MainItemId}")
        : FirstOf(Name, MainItem.NameKey, $"图鉴 {Id}");

    public string DisplayDesc => FirstOf(Desc, IsCreature ? CreatureHint : MainItem.Desc);

    /// <summary>What the finder is told it is: spells share a page with what is brewed.</summary>
    public string KindName => MainItem.IsMagic ? "魔法" : GetCategoryName(Category);

    /// <summary>Empty when it has none.</summary>
    public string Sprite => FirstOf(Icon, IsCreature ? ConfigSafe.GetCreatureColorfulIconName(MainItemId) : MainItem.Icon);

    ItemData MainItem => ConfigSafe.TryGetValidItem(MainItemId, out var item) ? item : Table<ItemData>.None;

    public static string GetCategoryName(CollectionCategory category) =>
        CategoryNames.ElementAtOrDefault((int)category - 1) ?? "未知";

    public static CollectionDefinition Parse(LooseRow row) => new(
        row.Int("id"), [.. row.Ints("itemIds", ":|,;，；").Where(id => id > 0).Distinct()], (CollectionCategory)row.Int("category"),
        row.Int("sort"), row.Text("name"), row.Text("desc"), AtlasOf(row), row.Text("icon"), row.Text("lockedIcon"),
        row.Flag("showSource"), row.Flag("countProgress", true), row.Flag("showInList", true), row.Flag("enable", true),
        row.Int("version", 1));

    internal static string AtlasOf(LooseRow row) => row.Text("iconAtlas") switch
    {
        "" or "Item" => AtlasName.Item,
        "UI1" => AtlasName.UI1,
        var path => path,
    };

    static string FirstOf(params string[] texts) => Array.Find(texts, text => !string.IsNullOrWhiteSpace(text)) ?? "";
}

/// <summary>The reward for finding a given number of entries.</summary>
/// <param name="Reward">Items and their counts: "101:2|102:1".</param>
public sealed record CollectionRewardDefinition(
    int Id, int RequiredCount, string Reward, string IconAtlas, string Icon, string Title, int Sort, bool Enable, int Version)
{
    public string Caption => Title == "" ? $"{RequiredCount} 项" : Title;

    /// <summary>For display, so it asks less of the text than a claim does. Zeros when there is none.</summary>
    public ItemAmount FirstItem => Numbers(Reward.Split('|')[0]) is [> 0 and int itemId, .. var rest]
        ? new(itemId, Math.Max(1, rest.FirstOrDefault() ?? 1))
        : default;

    public static CollectionRewardDefinition Parse(LooseRow row) => new(
        row.Int("id"), row.Int("requiredCount"), row.Text("reward"), CollectionDefinition.AtlasOf(row), row.Text("icon"),
        row.Text("title"), row.Int("sort"), row.Flag("enable", true), row.Int("version", 1));

    /// <summary>False unless there are pairs, and each is a known item with a count.</summary>
    public bool TryGetItems(out List<ItemAmount> items)
    {
        items = [];
        foreach (string pair in Reward.Split('|', StringSplitOptions.RemoveEmptyEntries))
        {
            if (Numbers(pair) is not [int itemId, > 0 and int count] || !ConfigSafe.TryGetValidItem(itemId, out _)) return false;
            items.Add(new(itemId, count));
        }
        return items.Count > 0;
    }

    static int?[] Numbers(string pair) => [.. pair.Split(':').Select(LooseRow.ToInt)];
}
