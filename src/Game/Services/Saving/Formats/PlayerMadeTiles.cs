using System.Buffers.Binary;
using System.Runtime.CompilerServices;

namespace Thornveil;

/// <summary>
/// "playerMade.sav": which tiles a player has placed. Older saves lack it, and an older game leaves it as it was while the
/// cells change; so a record names the tile's type too, and counts only while that still stands there.
/// </summary>
static class PlayerMadeTiles
{
    const int RecordSize = sizeof(int) + sizeof(short);

    /// <summary>
    /// Including those that are only ordered, because the save holds them too. A builder has placed a hundred thousand, and all
    /// are written in one frame, so each costs only a few steps.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static byte[] Encode(TileGrid grid)
    {
        var entities = grid.Entities;
        var placed = entities.Query().All<TileMadeByPlayerComponent>();
        var ordered = entities.Query().All<TilePlaceComponent>();
        byte[] file = new byte[(placed.Count + ordered.Count) * RecordSize];
        int length = 0;

        foreach (var tile in placed)
        {
            int cell = grid.Range.OffsetOf(tile);
            Write(cell, entities.TryGet(tile, out TileTypeChangeComponent coming) ? coming.type : grid.Types[cell].type);
        }
        foreach (var tile in ordered)
            if (entities.Get<TilePlaceComponent>(tile) is { madeByPlayer: true } order)
                Write(grid.Range.OffsetOf(tile), ConfigManager.GetTileTypeById(order.tileId));
        Array.Resize(ref file, length);
        return file;

        void Write(int cell, short type)
        {
            if (type == TileTypeConst.Empty) return;
            BinaryPrimitives.WriteInt32BigEndian(file.AsSpan(length), cell);
            BinaryPrimitives.WriteInt16BigEndian(file.AsSpan(length + sizeof(int)), type);
            length += RecordSize;
        }
    }

    public static void Restore(string path, TileGrid grid)
    {
        if (!File.Exists(path)) return;
        var tiles = ArchiveFile.ReadRecords(path, RecordSize, record => (Index: record.ReadInt(), Type: record.ReadShort()),
            isSound: tile => tile.Index >= 0 && tile.Index < grid.Count);
        foreach (var (index, type) in tiles)
            if (grid[index] is { IsEmpty: false } cell && cell.Type == type) cell.Add<TileMadeByPlayerComponent>();
    }
}
