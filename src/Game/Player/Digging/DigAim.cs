using Engine.Physics;

namespace ThornveilPlayerSystem;

/// <summary>What a player's arm can get at, tiles or walls. Whether it may be dug is not asked here.</summary>
readonly record struct DigAim(TileGrid Grid, Vector2 Arm, bool AtTiles)
{
    public const float Reach = 3;

    static readonly Vector2 Shoulder = new(0, 1.2f);

    public static DigAim Of(EntityManager entities, Entity player, bool atTiles) =>
        new(TileManager.Instance.Grid, entities.Get<Position>(player).XY + Shoulder, atTiles);

    /// <summary>The first cell on the way that holds something, and where the ray enters it; else where the reach ends.</summary>
    public (Cell? Cell, Vector2 End) Along(Vector2 way)
    {
        way = Vector2.Normalize(way);
        var (cell, distance) = (Grid.At(Arm), 0f);
        while (distance < Reach)
        {
            if (Holds(cell)) return (cell, Arm + way * distance);
            float toSide = DistanceToLeave(Arm.X, way.X, cell.J), toFloor = DistanceToLeave(Arm.Y, way.Y, cell.I);
            (cell, distance) = toSide <= toFloor
                ? (cell.Offset(0, MathF.Sign(way.X)), toSide)
                : (cell.Offset(MathF.Sign(way.Y), 0), toFloor);
        }
        return (null, Arm + way * Reach);
    }

    /// <summary>The cell under a pointer. Pointing at ground that is too far away, he works his way towards it.</summary>
    public (Cell? Cell, Vector2 End) At(Vector2 point)
    {
        var cell = Grid.At(point);
        bool isNear = Vector2.Distance(Arm, Vector2.Clamp(Arm, cell.Corner, cell.Corner + Vector2.One)) < Reach;
        if (!Holds(cell)) return (null, point);
        if (isNear) return (cell, cell.Center);
        return AtTiles ? Along(point - Arm) : (null, point);
    }

    public bool StillReaches(Cell cell) => Vector2.Abs(cell.Center - Arm) is { X: <= Reach, Y: <= Reach };

    /// <summary>How far along the way the box is entered; null when that is not within reach.</summary>
    public float? DistanceTo(Rect box, Vector2 way)
    {
        const float Parallel = 0.000001f;
        way = Vector2.Normalize(way);
        var (enter, leave) = (0f, Reach);
        for (int axis = 0; axis < 2; axis++)
        {
            var (low, high) = (box.Min[axis] - Arm[axis], box.Max[axis] - Arm[axis]);
            if (MathF.Abs(way[axis]) >= Parallel)
            {
                (low, high) = (low / way[axis], high / way[axis]);
                (enter, leave) = (MathF.Max(enter, MathF.Min(low, high)), MathF.Min(leave, MathF.Max(low, high)));
            }
            else if (low > 0 || high < 0) return null;
        }
        return enter <= leave ? enter : null;
    }

    bool Holds(Cell cell) => AtTiles ? !cell.IsEmpty : cell.HasWall;

    static float DistanceToLeave(float from, float way, int cell) =>
        way == 0 ? float.PositiveInfinity : (cell + (way > 0 ? 1 : 0) - from) / way;
}
