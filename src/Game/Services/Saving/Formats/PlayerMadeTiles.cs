namespace Thornveil;

/// <summary>
/// "playerMade.sav": which tiles a player has placed. Older saves lack it, and an older game leaves it as it was while the
/// cells change; so a record names the tile's type too, and counts only while that still stands there.
/// </summary>
static class PlayerMadeTiles
{
    const int RecordSize = sizeof(int) + sizeof(short);

    public static byte[] Encode(TileGrid grid) => SaveFile.FromRecords(AllOf(grid), RecordSize, (file, tile) =>
    {
        file.WriteInt(tile.Index);
        file.WriteShort(tile.Type);
    });

    public static void Restore(string path, TileGrid grid)
    {
        if (!File.Exists(path)) return;
        var tiles = SaveFile.ReadRecords(path, RecordSize, record => (Index: record.ReadInt(), Type: record.ReadShort()),
            isSound: tile => tile.Index >= 0 && tile.Index < grid.Count);
        foreach (var (index, type) in tiles)
            if (grid[index] is { IsEmpty: false } cell && cell.Type == type) cell.Add<TileMadeByPlayerComponent>();
    }

    /// <summary>With those that are only ordered, because the save holds them too.</summary>
    static IEnumerable<(int Index, short Type)> AllOf(TileGrid grid)
    {
        foreach (var entity in grid.Entities.Query().All<TileMadeByPlayerComponent>().ToList())
            if (grid[entity] is { Effective.Type: not TileTypeConst.Empty } cell) yield return (cell.Index, cell.Effective.Type);
        foreach (var entity in grid.Entities.Query().All<TilePlaceComponent>().ToList())
            if (grid.Entities.Get<TilePlaceComponent>(entity) is { madeByPlayer: true } order)
                yield return (grid[entity].Index, ConfigManager.GetTileTypeById(order.tileId));
    }
}
