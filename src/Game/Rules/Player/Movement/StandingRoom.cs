using ThornveilUnitSystem;

namespace ThornveilPlayerSystem;

/// <summary>Finds room for a player who was held where he cannot stand, as on a bed in a niche.</summary>
static class StandingRoom
{
    const int MaxCells = 200;
    const float Slack = 0.01f;

    /// <summary>The place itself, or else the nearest cell that he could creep to. No wall or ceiling lies between.</summary>
    /// <param name="body">As seen from the place.</param>
    public static Vector2 Near(Vector2 place, Rect body)
    {
        var grid = TileManager.Instance.Grid;
        if (IsFree(grid, body.Move(place))) return place;

        HashSet<Cell> seen = [grid.At(place)];
        Queue<Cell> open = new(seen);
        while (open.TryDequeue(out var cell))
        {
            var feet = new Vector2(cell.Center.X, cell.I);
            if (IsFree(grid, body.Move(feet))) return feet;
            if (seen.Count >= MaxCells) continue;
            foreach (var next in (ReadOnlySpan<Cell>)[cell.Below, cell.Left, cell.Right, cell.Above])
                if (next.Exists && Obstacle.At(next).Kind != ObstacleKind.Solid && seen.Add(next)) open.Enqueue(next);
        }
        return place;
    }

    static bool IsFree(TileGrid grid, Rect body)
    {
        var box = body.Grow(-Slack);
        int row = Round.Down(box.Bottom), column = Round.Down(box.Left);
        return !grid.Box(row, column, Round.Down(box.Top) - row + 1, Round.Down(box.Right) - column + 1)
            .Any(cell => Obstacle.At(cell) is { Kind: ObstacleKind.Solid, Box: var tile } && tile.Overlaps(box));
    }
}
