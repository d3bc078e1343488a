using System.Runtime.InteropServices;
using ThornveilTileComponent;

namespace Thornveil;

/// <summary>One of the few cells that are the root of a large tile or hold bytes of their own.</summary>
readonly record struct SpecialCell(int Index, bool IsRoot, byte[]? ExtraData);

/// <summary>
/// Finds the cells that changed after a running save had written them. It keeps what was written and compares at the
/// end, which takes a millisecond or two and misses nothing, whichever rule made the change and however.
/// </summary>
sealed class SaveFixUp
{
    static readonly Func<TileGrid, ReadOnlySpan<byte>>[] Columns =
    [
        grid => MemoryMarshal.AsBytes(grid.Types.AsSpan()),
        grid => MemoryMarshal.AsBytes(grid.States.AsSpan()),
        grid => MemoryMarshal.AsBytes(grid.WallTypes.AsSpan()),
        grid => MemoryMarshal.AsBytes(grid.WallStates.AsSpan()),
        grid => MemoryMarshal.AsBytes(grid.Water),
        grid => MemoryMarshal.AsBytes(grid.Lava),
        grid => MemoryMarshal.AsBytes(grid.Shapes),
    ];

    /// <summary>Kept from save to save: arrays of this size would wake the garbage collector.</summary>
    readonly byte[][] written = [.. Columns.Select(_ => Array.Empty<byte>())];

    TileGrid grid = TileGrid.Empty;
    List<SpecialCell> writtenSpecialCells = [];

    /// <summary>Answers the special cells as the save is to write them, by ascending index.</summary>
    public List<SpecialCell> Begin(TileGrid saved)
    {
        grid = saved;
        for (int column = 0; column < Columns.Length; column++)
            if (Columns[column](grid).Length is var size && size != written[column].Length)
                written[column] = GC.AllocateUninitializedArray<byte>(size);
        return writtenSpecialCells = FindSpecialCells();
    }

    /// <summary>These cells are written as they are now.</summary>
    public void Remember(int first, int count)
    {
        for (int column = 0; column < Columns.Length; column++)
        {
            int size = written[column].Length / grid.Count;
            Columns[column](grid).Slice(first * size, count * size).CopyTo(written[column].AsSpan(first * size));
        }
    }

    /// <summary>The cells that are no longer as they were written, by ascending index.</summary>
    public List<Cell> End()
    {
        var special = writtenSpecialCells.ToHashSet();
        special.SymmetricExceptWith(FindSpecialCells());
        var changed = special.Select(cell => cell.Index).ToHashSet();
        for (int column = 0; column < Columns.Length; column++) AddDifferences(written[column], Columns[column](grid), changed);

        List<Cell> cells = [.. changed.Order().Select(index => grid[index])];
        (grid, writtenSpecialCells) = (TileGrid.Empty, []);
        return cells;
    }

    void AddDifferences(ReadOnlySpan<byte> then, ReadOnlySpan<byte> now, HashSet<int> changed)
    {
        int size = now.Length / grid.Count;
        for (int at = 0; at < now.Length; at++)
        {
            at += then[at..].CommonPrefixLength(now[at..]);
            if (at < now.Length) changed.Add(at / size);
        }
    }

    /// <summary>Extra data is replaced, never edited, so the same array means the same bytes.</summary>
    List<SpecialCell> FindSpecialCells()
    {
        var found = new List<SpecialCell>();
        var special = grid.Entities.Query().Any<TileRootComponent, TileExtraDataComponent, TileExtraDataChangeComponent>();
        foreach (var entity in special)
            if (grid[entity] is { Exists: true } cell)
                found.Add(new(cell.Index, cell.Has<TileRootComponent>(), cell.OwnExtraData));
        return found;
    }
}
