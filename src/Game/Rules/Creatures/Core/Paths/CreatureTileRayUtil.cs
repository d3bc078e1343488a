namespace ThornveilCreatureSystem;

/// <summary>Lines of sight through the tile grid.</summary>
public static class CreatureTileRayUtil
{
    const float ShortestRay = 0.1f;

    /// <summary>Full blocks, unknown tiles, and all below or left of the world; above and right of it is open.</summary>
    public static bool IsTileBlocking(int tileI, int tileJ)
    {
        var cell = TileManager.Instance.Grid[tileI, tileJ];
        if (tileI < 0 || tileJ < 0) return true;
        return !cell.IsEmpty && cell.Grid.FindRecord(cell.Type, cell.State) is (null or { IsFullBlock: true });
    }

    public static bool HasClearLineOfSight(Vector2 origin, Vector2 target) =>
        !RayCastTile(origin, MathF.Atan2(target.Y - origin.Y, target.X - origin.X), Vector2.Distance(origin, target));

    /// <summary>True when the ray meets a blocking cell, even the one it starts in.</summary>
    public static bool RayCastTile(Vector2 origin, float rad, float maxLen)
    {
        if (!(maxLen > ShortestRay)) return false;
        var rows = new Crossings(origin.Y, MathF.Sin(rad));
        var columns = new Crossings(origin.X, MathF.Cos(rad));
        while (!IsTileBlocking(rows.Cell, columns.Cell))
        {
            ref var first = ref rows.Next < columns.Next ? ref rows : ref columns;
            if (!(first.Next < maxLen)) return false;
            first.Cross();
        }

        return true;
    }

    /// <summary>Where a ray passes from one cell into the next, on one axis.</summary>
    struct Crossings(float start, float slope)
    {
        public int Cell = Round.Down(start);

        /// <summary>Measured along the ray.</summary>
        public float Next = slope == 0 ? float.PositiveInfinity : (EdgeAhead(start, slope) - start) / slope;

        public void Cross()
        {
            Cell += MathF.Sign(slope);
            Next += 1 / MathF.Abs(slope);
        }

        static int EdgeAhead(float start, float slope) => slope > 0 ? Round.Down(start) + 1 : Round.Down(start);
    }
}
