namespace Thornveil;

/// <summary>What reading one kind of rune stone yields.</summary>
public sealed record RuneStoneActivateInfo : ITableRecord<RuneStoneActivateInfo>
{
    public int Id { get; init; }
    public int TileType { get; init; }
    public int TileState { get; init; }
    public MagicData.ElementType Element { get; init; }

    /// <summary>The chance of learning a magic of the element.</summary>
    public float ElementPR { get; init; }

    public int ItemId { get; init; }
    public int ItemCountMin { get; init; }
    public int ItemCountMax { get; init; }

    public static RuneStoneActivateInfo Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        TileType = row["type"].Int(),
        TileState = row["state"].Int(),
        Element = row["element"].Enum<MagicData.ElementType>(),
        ElementPR = row["elementPR"].Float(),
        ItemId = row["itemId"].Int(),
        ItemCountMin = row["itemCountMin"].Int(),
        ItemCountMax = row["itemCountMax"].Int(),
    };
}

public sealed class RuneStoneActivateInfoProvider : XmlInfoProvider
{
    List<RuneStoneActivateInfo> stones = [];

    public override void Init() => stones = TableFile.Read("RuneStoneActivateData", RuneStoneActivateInfo.Parse);

    public override void Dispose() => stones = [];

    /// <summary>The first row for that tile; one with id 0 when there is none.</summary>
    public RuneStoneActivateInfo Get(int tileType, int tileState) =>
        stones.Find(stone => stone.TileType == tileType && stone.TileState == tileState) ?? Table<RuneStoneActivateInfo>.None;
}
