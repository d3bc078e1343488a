namespace Thornveil;

/// <summary>How far below its surface a liquid lies, which gives its colour. It changes smoothly from cell to cell.</summary>
sealed class LiquidDepths(Func<Cell, byte> volumeOf)
{
    /// <summary>From here down the colour stays the same.</summary>
    const int Deep = 5;

    /// <summary>By cell index.</summary>
    readonly Dictionary<int, float> ofFloor = [];
    readonly List<Cell> stretch = [];

    /// <param name="wet">The cells that hold the liquid, row by row.</param>
    public void Sound(TileGrid grid, Query wet)
    {
        ofFloor.Clear();
        foreach (var entity in wet)
        {
            var cell = grid[entity];
            if (stretch.Count > 0 && cell != stretch[^1].Right) EndStretch();
            if (volumeOf(cell) > 0) stretch.Add(cell);
        }
        EndStretch();
    }

    /// <summary>At the cell's lower left corner: the mean of what the wet cells around it say.</summary>
    public float AtCorner(Cell cell)
    {
        var sum = 0f;
        var count = 0;
        for (int rows = -1; rows <= 0; rows++)
            for (int columns = -1; columns <= 0; columns++)
                if (cell.Offset(rows, columns) is { Exists: true } near && ofFloor.TryGetValue(near.Index, out float depth))
                {
                    sum += depth + rows;
                    count++;
                }
        return sum / Math.Max(count, 1);
    }

    /// <summary>
    /// A cell under a rock has no surface of its own and goes by the open ones in its row, or it would be a dark stripe.
    /// </summary>
    void EndStretch()
    {
        float shallowest = Deep;
        foreach (var cell in stretch) shallowest = Math.Min(shallowest, StraightUp(cell) ?? Deep);
        foreach (var cell in stretch) ofFloor[cell.Index] = StraightUp(cell) ?? shallowest;
        stretch.Clear();
    }

    float? StraightUp(Cell cell)
    {
        for (int rows = 0; rows < Deep; rows++, cell = cell.Above)
            if (volumeOf(cell.Above) == 0) return cell.Above.IsFullBlock ? null : rows + volumeOf(cell) / (float)byte.MaxValue;
        return Deep;
    }
}
