namespace Thornveil;

/// <summary>What falls rests in no cell on its way: it is always only arriving. This gives it the shape of a stream.</summary>
public readonly record struct LiquidFall(LiquidKind Liquid)
{
    const float Full = byte.MaxValue;

    /// <summary>The width of the thinnest stream, in cells. Broad ones side by side run together.</summary>
    const float Thread = 0.12f, Broad = 0.5f;

    /// <summary>It ends this far below a pool's surface, or a trough between two waves would leave a gap.</summary>
    const float Plunge = 0.3f;

    /// <summary>How many rows up a stream is followed to find the ledge that it comes over.</summary>
    const int Tallest = 40;

    /// <summary>A hole in a pool's bed is no wider than this, in columns.</summary>
    const int WidestMouth = 8;

    /// <summary>
    /// Whether it is where a pool runs out through a hole in its bed. What is there is falling, but the pool shows no gap.
    /// </summary>
    public bool IsMouth(Cell cell)
    {
        for (; IsAir(cell) && HasPoolBeside(cell, -1) && HasPoolBeside(cell, 1); cell = cell.Above)
            if (cell.Above.Held(Liquid) > 0) return true;
        return false;
    }

    /// <summary>Null where the liquid only slips down the slope of a pool.</summary>
    public Rect? StreamIn(Cell cell)
    {
        bool isFed = cell.Above.Poured(Liquid) > 0 || cell.Above.Above.Poured(Liquid) > 0;
        if (cell.Poured(Liquid) <= 0 || !IsAir(cell) || !(IsAir(cell.Below) || isFed)) return null;

        // A ledge spills in every second step, so a gush also fills the gap below it, and the two share their width.
        var last = IsAir(cell.Below) && cell.Below.Poured(Liquid) <= 0 ? cell.Below : cell;
        if (IsMouth(last)) return null;
        float pool = Math.Max(last.Below.Water, last.Below.Lava);
        float bottom = pool > 0 ? last.Below.I + pool / Full - Plunge : last.I;
        int nextStep = Math.Max(cell.Below.Poured(Liquid), cell.Above.Poured(Liquid));
        float volume = (cell.Poured(Liquid) + nextStep) / 2f;
        float width = Math.Clamp(MathF.Sqrt(volume / Full), Thread, 1);
        if (width > Broad && (IsFalling(cell.Left) || IsFalling(cell.Right))) width = 1;
        float left = cell.J + (1 - width) * Lean(cell);

        // The head of a stream is no higher than the pool that it leaves, and below the mouth of a hole.
        int source = Math.Max(cell.Left.Held(Liquid), cell.Right.Held(Liquid));
        float top = IsMouth(cell) ? last.I + 1 : cell.I + (isFed || source == 0 ? 1 : source / Full);
        return new(left, bottom, width, top - bottom);
    }

    /// <summary>
    /// 0 for a stream that clings to the left, 1 to the right: all of it keeps to the side it comes from, or, when that has
    /// run dry, to the highest ledge. The pool that it fills lies beside its foot and is not where it comes from.
    /// </summary>
    float Lean(Cell cell)
    {
        float lean = 0.5f;
        for (int rows = 0; rows < Tallest && !cell.IsFullBlock; rows++, cell = cell.Above)
        {
            bool comesFromLeft = cell.Left.Held(Liquid) > 0, comesFromRight = cell.Right.Held(Liquid) > 0;
            if (IsAir(cell.Below) && comesFromLeft != comesFromRight) return comesFromLeft ? 0 : 1;
            if (cell.Left.IsFullBlock != cell.Right.IsFullBlock) lean = cell.Left.IsFullBlock ? 0 : 1;
        }
        return lean;
    }

    bool HasPoolBeside(Cell cell, int direction)
    {
        for (int columns = 1; columns <= WidestMouth; columns++)
            if (cell.Offset(0, direction * columns) is var side && !IsAir(side)) return side.Held(Liquid) > 0;
        return false;
    }

    /// <summary>A step empties every second cell of a stream.</summary>
    bool IsFalling(Cell cell) =>
        IsAir(cell) && (cell.Poured(Liquid) > 0 || cell.Above.Poured(Liquid) > 0 || cell.Below.Poured(Liquid) > 0);

    static bool IsAir(Cell cell) => cell is { Exists: true, IsFullBlock: false, Water: 0, Lava: 0 };
}
