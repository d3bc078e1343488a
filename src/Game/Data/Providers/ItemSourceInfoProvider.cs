namespace Thornveil;

/// <summary>Where an item comes from, as a hint for the player; the id is that of the item.</summary>
public sealed record ItemSourceInfo : ITableRecord<ItemSourceInfo>
{
    public enum SourceType : byte { None, Crafting, CraftingTable, Furnace, Alchemy, Creature, Tile, Plant, Special = 255 }

    public int Id { get; init; }
    public IReadOnlyList<SourceType> ItemSourceTypes { get; init; } = [];
    public string Arg { get; init; } = "";

    public static ItemSourceInfo Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        ItemSourceTypes = row["type"].List(entry => entry.Enum<SourceType>()),
        Arg = row["arg"].Text,
    };
}

public sealed class ItemSourceInfoProvider : XmlInfoProvider
{
    Table<ItemSourceInfo>? table;

    /// <summary>Panels share this provider. If one disposes it while another needs it, it reads its table again.</summary>
    Table<ItemSourceInfo> Sources => table ??= Table<ItemSourceInfo>.Load("ItemSourceData");

    public override void Init() => table = Sources;

    public override void Dispose() => table = null;

    public ItemSourceInfo Get(int itemId) => Sources[itemId];

    public IReadOnlyCollection<ItemSourceInfo> GetWholeList() => Sources.Values;
}
