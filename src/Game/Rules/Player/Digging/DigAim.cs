namespace ThornveilPlayerSystem;

/// <summary>What a player's arm can get at, tiles or walls. Whether it may be dug is not asked here.</summary>
readonly record struct DigAim(TileGrid Grid, Vector2 Arm, bool AtTiles)
{
    public const float Reach = 3;

    /// <summary>A way that goes less than this along an axis does not go along it at all.</summary>
    const float Parallel = 0.000001f;

    static readonly Vector2 Shoulder = new(0, 1.2f);

    public static DigAim Of(EntityManager entities, Entity player, bool atTiles) =>
        new(TileManager.Instance.Grid, entities.Get<Position>(player).XY + Shoulder, atTiles);

    /// <summary>
    /// The first cell on the way that holds something, and where the ray enters it; else where the reach ends. The ray is
    /// sampled once a column and once a row, so a corner that it only clips does not catch it.
    /// </summary>
    /// <param name="goal">On the way there he spares his lamps, chests and doors.</param>
    public (Cell? Cell, Vector2 End) Along(Vector2 way, Cell? goal = null)
    {
        way = Vector2.Normalize(way);
        Cell? nearest = null;
        float least = Reach;
        for (int axis = 0; axis < 2; axis++)
            for (int step = 0; step <= Reach && MathF.Abs(way[axis]) >= Parallel; step++)
            {
                var cell = Grid.At(Arm + way * (step / MathF.Abs(way[axis])));
                if (goal is { } far && IsFurniture(cell) && cell.Root != far.Root) continue;
                if (Holds(cell) && DistanceTo(new(cell.Corner, Vector2.One), way) is { } distance && distance < least)
                {
                    nearest = cell;
                    least = distance;
                }
            }
        return (nearest, Arm + way * least);
    }

    /// <summary>The cell under a pointer. Pointing at ground that is too far away, he works his way towards it.</summary>
    public (Cell? Cell, Vector2 End) At(Vector2 point)
    {
        var cell = Grid.At(point);
        bool isNear = Vector2.Distance(Arm, Vector2.Clamp(Arm, cell.Corner, cell.Corner + Vector2.One)) < Reach;
        if (!Holds(cell)) return (null, point);
        if (isNear) return (cell, cell.Center);
        return AtTiles ? Along(point - Arm, goal: cell) : (null, point);
    }

    public bool StillReaches(Cell cell) => Vector2.Abs(cell.Center - Arm) is { X: <= Reach, Y: <= Reach };

    /// <summary>How far along the way the box is entered; null when that is not within reach.</summary>
    public float? DistanceTo(Rect box, Vector2 way) => box.DistanceAlong(Arm, Vector2.Normalize(way), Reach);

    bool Holds(Cell cell) => AtTiles ? !cell.IsEmpty : cell.HasWall;

    /// <summary>He could use it. A bush is in his way, even while it bears fruit.</summary>
    static bool IsFurniture(Cell cell) => cell is { IsUsable: true, Type: not TileTypeConst.Tree };
}
