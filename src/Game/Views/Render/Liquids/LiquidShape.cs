namespace Thornveil;

/// <summary>How high a cell's liquid is drawn above the cell's floor, at rest.</summary>
/// <param name="HasSurface">
/// It ends in a crest that waves can move; otherwise it reaches up to more liquid, or to a ceiling.
/// </param>
public readonly record struct LiquidShape(float Top, bool HasSurface)
{
    const int Full = byte.MaxValue;

    /// <summary>
    /// Less water than this, lying on still water, is drawn by the cell below, so that a wave has space to sink.
    /// </summary>
    const int Shallow = 127;

    const float LavaCovered = 0.9f, LavaCrust = 0.2f;

    /// <summary>Null for a cell that draws nothing.</summary>
    public static LiquidShape? OfWater(Cell cell)
    {
        if (IsStable(cell.Below) && IsExposed(cell)) return null;
        if (IsStable(cell) && IsExposed(cell.Above)) return new(1 + cell.Above.Water / (float)Full, HasSurface: true);
        if (cell.Above.Water > 0 || (cell.Water == Full && IsSolid(cell.Above))) return new(1, HasSurface: false);
        return new(cell.Water / (float)Full, HasSurface: true);
    }

    public static LiquidShape? OfLava(Cell cell)
    {
        float share = cell.Lava / (float)Full;
        if (cell.Above.Lava > 0 || (share >= LavaCovered && cell.Above.IsFullBlock)) return new(1, HasSurface: false);
        return new(share * (1 - LavaCrust) + LavaCrust, HasSurface: true);
    }

    static bool IsSolid(Cell cell) => !cell.Exists || cell.IsFullBlock;

    static bool IsStable(Cell cell) => cell.Water == Full && (cell.Below.Water == Full || IsSolid(cell.Below));

    static bool IsExposed(Cell cell) => cell.Water is > 0 and < Shallow && cell.Above.Water == 0;
}
