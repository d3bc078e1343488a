namespace Thornveil;

/// <summary>Some of the eight cells around one, in reading order: top left to bottom right.</summary>
[Flags]
public enum Neighbours : byte
{
    None = 0,
    TL = 1, T = 2, TR = 4,
    L = 8, R = 16,
    BL = 32, B = 64, BR = 128,
    All = 255,
}

public static class Neighbourhood
{
    public const int Count = 8;

    static ReadOnlySpan<sbyte> Rows => [1, 1, 1, 0, 0, -1, -1, -1];
    static ReadOnlySpan<sbyte> Columns => [-1, 0, 1, -1, 1, -1, 0, 1];

    public static Cell Neighbour(this Cell cell, int number) => cell.Offset(Rows[number], Columns[number]);

    /// <summary>Those inside the world that pass a test, which gets the cell and then its neighbour.</summary>
    public static Neighbours NeighboursThat(this Cell cell, Func<Cell, Cell, bool> test)
    {
        int found = 0;
        for (int number = 0; number < Count; number++)
            if (cell.Neighbour(number) is { Exists: true } other && test(cell, other)) found |= 1 << number;
        return (Neighbours)found;
    }

    public static bool Has(this Neighbours all, Neighbours any) => (all & any) != 0;
}
