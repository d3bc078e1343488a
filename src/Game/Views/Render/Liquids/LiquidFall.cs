namespace Thornveil;

/// <summary>What falls rests in no cell on its way: it is always only arriving. This gives it the shape of a stream.</summary>
public readonly record struct LiquidFall(LiquidKind Liquid)
{
    const float Full = byte.MaxValue;

    /// <summary>The width of the thinnest stream, in cells.</summary>
    const float Thread = 0.12f;

    /// <summary>It ends so far below a pool's surface, or a trough between two waves would leave a gap.</summary>
    const float Plunge = 0.3f;

    /// <summary>How many rows up a stream is followed to find the ledge that it comes over.</summary>
    const int Tallest = 40;

    /// <summary>Null where the liquid only slips down the slope of a pool.</summary>
    public Rect? StreamIn(Cell cell)
    {
        bool isFed = cell.Above.Poured(Liquid) > 0 || cell.Above.Above.Poured(Liquid) > 0;
        if (cell.Poured(Liquid) <= 0 || !IsAir(cell) || !(IsAir(cell.Below) || isFed)) return null;

        // A ledge spills in every second step, so a gush also fills the gap below it, and the two share their width.
        var last = IsAir(cell.Below) && cell.Below.Poured(Liquid) <= 0 ? cell.Below : cell;
        float pool = last.Below.Held(Liquid);
        float bottom = pool > 0 ? last.Below.I + pool / Full - Plunge : last.I;
        int nextStep = Math.Max(cell.Below.Poured(Liquid), cell.Above.Poured(Liquid));
        float volume = (cell.Poured(Liquid) + nextStep) / 2f;
        float width = Math.Clamp(MathF.Sqrt(volume / Full), Thread, 1);
        float left = cell.J + (1 - width) * Lean(cell.Below);

        // The head of a stream is no higher than the pool that it leaves.
        int source = Math.Max(cell.Left.Held(Liquid), cell.Right.Held(Liquid));
        float top = cell.I + (isFed || source == 0 ? 1 : source / Full);
        return new(left, bottom, width, top - bottom);
    }

    /// <summary>
    /// 0 for a stream that clings to the left, 1 to the right: all of it keeps to the side it comes from, or, when that has
    /// run dry, to the highest ledge.
    /// </summary>
    float Lean(Cell cell)
    {
        float lean = 0.5f;
        for (int rows = 0; rows < Tallest && !cell.IsFullBlock; rows++, cell = cell.Above)
        {
            bool comesFromLeft = cell.Left.Held(Liquid) > 0, comesFromRight = cell.Right.Held(Liquid) > 0;
            if (comesFromLeft != comesFromRight) return comesFromLeft ? 0 : 1;
            if (cell.Left.IsFullBlock != cell.Right.IsFullBlock) lean = cell.Left.IsFullBlock ? 0 : 1;
        }
        return lean;
    }

    bool IsAir(Cell cell) => cell is { Exists: true, IsFullBlock: false } && cell.Held(Liquid) == 0;
}
