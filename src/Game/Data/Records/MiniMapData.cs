namespace Thornveil;

/// <summary>The colour of a tile on the minimap.</summary>
public sealed record MiniMapData : ITableRecord<MiniMapData>
{
    public int Id { get; init; }
    public MapColor Color { get; init; }

    public static MiniMapData Parse(TableRow row) => new()
    {
        Id = ConfigManager.GetTileIdByTypeAndState(row["type"].Short(), row["state"].Byte()),
        Color = MapColor.Parse(row),
    };
}
