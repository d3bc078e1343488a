namespace Thornveil;

/// <summary>One type of background wall.</summary>
public sealed record WallData : ITableRecord<WallData>
{
    public int Type { get; init; }

    /// <summary>Light and weather come through.</summary>
    public bool Transparent { get; init; }

    public MapColor Color { get; init; }

    int ITableRecord.Id => Type;

    public static WallData Parse(TableRow row) => new()
    {
        Type = row["type"].Int(),
        Transparent = row["transparent"].Flag(),
        Color = MapColor.Parse(row),
    };
}
