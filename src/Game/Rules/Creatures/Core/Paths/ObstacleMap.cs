using System.Buffers.Binary;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace ThornveilCreatureSystem;

/// <summary>
/// One bit for each cell: is it in the way of those who move in this manner? The bits are read from the grid 64 at a time,
/// when first asked for, and forgotten after each pass; so nobody who changes a tile has to tell it.
/// </summary>
public sealed class ObstacleMap(ObstacleMap.Manner manner)
{
    public enum Manner
    {
        Walking, Flying, Swimming,

        /// <summary>Only what stops nobody else.</summary>
        FallingOntoPlatforms,
    }

    /// <summary>How many cells a run has.</summary>
    public const int RunBits = 32;

    const int WordBits = 64;

    /// <summary>With less, a fish at the bottom of the cell would be half out of the liquid or more, and fall back.</summary>
    const int EnoughToSwimIn = 128;

    TileGrid grid = TileGrid.Empty;
    Lines rows, columns;
    int pass;

    /// <summary>Rises with each refresh: what was worked out from an earlier one may no longer be true.</summary>
    public int Pass => pass;

    public int Width => grid.Width;

    /// <summary>All beyond the edge of the world is in the way.</summary>
    public bool this[int i, int j]
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get => (Word(rows, i, j >> 6) >> j & 1) != 0;
    }

    /// <summary>From here on it answers for the grid as it is now.</summary>
    public void Refresh(TileGrid current)
    {
        grid = current;
        pass++;
        if (rows.Count == grid.Height && rows.Length == grid.Width) return;
        rows = new(grid.Height, grid.Width, lineStride: grid.Width, cellStride: 1);
        columns = new(grid.Width, grid.Height, lineStride: 1, cellStride: grid.Width);
    }

    /// <summary>32 cells of a row, from a column onwards in the direction 1 or -1; the first is the lowest bit.</summary>
    public uint AlongRow(int i, int firstJ, int direction) => Run(rows, i, firstJ, direction);

    /// <summary>The same up or down a column.</summary>
    public uint AlongColumn(int j, int firstI, int direction) => Run(columns, j, firstI, direction);

    /// <summary>Between two rows and two columns, given in any order and included.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public bool IsClear(int i1, int i2, int j1, int j2)
    {
        for (int i = Math.Min(i1, i2); i <= Math.Max(i1, i2); i++)
            for (int j = Math.Min(j1, j2); j <= Math.Max(j1, j2); j++)
                if (this[i, j]) return false;
        return true;
    }

    static uint Reversed(uint bits)
    {
        bits = bits >> 1 & 0x55555555 | (bits & 0x55555555) << 1;
        bits = bits >> 2 & 0x33333333 | (bits & 0x33333333) << 2;
        bits = bits >> 4 & 0x0F0F0F0F | (bits & 0x0F0F0F0F) << 4;
        return BinaryPrimitives.ReverseEndianness(bits);
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    uint Run(in Lines lines, int line, int first, int direction)
    {
        int lowest = direction > 0 ? first : first - RunBits + 1, offset = lowest & WordBits - 1;
        ulong bits = Word(lines, line, lowest >> 6) >> offset;
        if (offset > RunBits) bits |= Word(lines, line, (lowest >> 6) + 1) << WordBits - offset;
        return direction > 0 ? (uint)bits : Reversed((uint)bits);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    ulong Word(in Lines lines, int line, int index)
    {
        if ((uint)line >= (uint)lines.Count || (uint)index >= (uint)lines.WordsEach) return ulong.MaxValue;
        ref var word = ref lines.Words[line * lines.WordsEach + index];
        if (word.Pass != pass) word = (Read(lines, line, index * WordBits), pass);
        return word.Bits;
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    ulong Read(in Lines lines, int line, int first)
    {
        ulong free = 0;
        int cell = line * lines.LineStride + first * lines.CellStride, count = Math.Min(WordBits, lines.Length - first);
        if (manner == Manner.FallingOntoPlatforms && lines.CellStride == 1 && !HasPlatform(grid.Types.AsSpan(cell, count)))
            return count == WordBits ? 0 : ulong.MaxValue << count;

        for (int bit = 0; bit < count; bit++, cell += lines.CellStride)
            if (!IsInTheWay(cell)) free |= 1ul << bit;
        return ~free;
    }

    /// <summary>Few rows have any, and this looks at many cells at once.</summary>
    static bool HasPlatform(Span<TileTypeComponent> cells) =>
        MemoryMarshal.Cast<TileTypeComponent, short>(cells).Contains(TileTypeConst.Platform);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    bool IsInTheWay(int index) => manner switch
    {
        Manner.Swimming when Math.Max(grid.Water[index].volume, grid.Lava[index].volume) < EnoughToSwimIn => true,
        Manner.Walking when grid.Types[index].type == TileTypeConst.Door => !TileDoorShapeData.IsOpen(grid[index].Root.Shape),
        Manner.FallingOntoPlatforms => grid.Types[index].type == TileTypeConst.Platform && grid[index].IsFloor,
        _ => grid.IsFullBlock(index),
    };

    /// <summary>The bits of all rows, or of all columns. The strides lead through the grid's arrays.</summary>
    readonly struct Lines(int count, int length, int lineStride, int cellStride)
    {
        public readonly int Count = count, Length = length, LineStride = lineStride, CellStride = cellStride;
        public readonly int WordsEach = length / WordBits + 1;
        public readonly (ulong Bits, int Pass)[] Words = new (ulong, int)[count * (length / WordBits + 1)];
    }
}
