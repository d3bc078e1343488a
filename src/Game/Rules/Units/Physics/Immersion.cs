namespace ThornveilUnitSystem;

/// <summary>How deep a box is in one liquid.</summary>
readonly record struct Immersion(float? Surface, bool IsIn, bool CanFloat, bool IsUnder)
{
    public const float FloatsFromShare = 2f / 3;

    public bool Touches => Surface is not null;

    /// <param name="inDepth">From this depth on the box counts as being in the liquid.</param>
    public static (Immersion Water, Immersion Lava) Of(in TileBody body, float inDepth)
    {
        float? water = null, lava = null;
        for (int row = body.FirstRow; row <= body.LastRow; row++)
            for (int column = body.FirstColumn; column <= body.LastColumn; column++)
            {
                var cell = body.Grid[row, column];
                if (cell.Water > 0) water = MathF.Max(water ?? 0, row + cell.Water / (float)byte.MaxValue);
                if (cell.Lava > 0) lava = MathF.Max(lava ?? 0, row + cell.Lava / (float)byte.MaxValue);
            }
        return (Below(water, body, inDepth), Below(lava, body, inDepth));
    }

    /// <summary>The point is below the surface of a liquid.</summary>
    public static bool Covers(Vector2 point, TileGrid grid)
    {
        var cell = grid.At(point);
        return point.Y < cell.I + Math.Max(cell.Water, cell.Lava) / (float)byte.MaxValue;
    }

    static Immersion Below(float? surface, in TileBody body, float inDepth) => new(
        surface,
        IsIn: body.Bottom + inDepth <= surface,
        CanFloat: body.Bottom + body.Size.Y * FloatsFromShare <= surface,
        IsUnder: body.Top <= surface);
}
