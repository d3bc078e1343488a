namespace Thornveil;

/// <summary>How far below its surface a liquid lies, which gives its colour. It changes smoothly from cell to cell.</summary>
sealed class LiquidDepths(Func<Cell, byte> volumeOf)
{
    /// <summary>From here down the colour stays the same.</summary>
    const int Deep = 5;

    /// <summary>By cell index.</summary>
    readonly Dictionary<int, float> ofFloor = [];

    /// <summary>Cells under a rock, which have no surface of their own.</summary>
    readonly List<Cell> covered = [];

    /// <param name="wet">The cells that hold the liquid, row by row.</param>
    public void Measure(TileGrid grid, Query wet)
    {
        ofFloor.Clear();
        covered.Clear();
        foreach (var entity in wet)
        {
            var cell = grid[entity];
            if (volumeOf(cell) == 0) continue;
            if (StandsFree(cell)) ofFloor[cell.Index] = 1;
            else if (StraightUp(cell) is { } depth) ofFloor[cell.Index] = depth;
            else covered.Add(cell);
        }

        // There and back in turns: even a winding passage takes few rounds.
        while (TakeFromNeighbours()) covered.Reverse();
        foreach (var cell in covered) ofFloor[cell.Index] = Deep;
    }

    /// <summary>Adds a cell below one that is known.</summary>
    public void AddBelow(Cell cell) => ofFloor[cell.Index] = Math.Min(ofFloor[cell.Above.Index] + 1, Deep);

    /// <summary>At the cell's lower left corner: the mean of what the wet cells around it say.</summary>
    public float AtCorner(Cell cell)
    {
        var sum = 0f;
        var count = 0;
        for (int rows = -1; rows <= 0; rows++)
            for (int columns = -1; columns <= 0; columns++)
                if (Known(cell.Offset(rows, columns)) is { } depth)
                {
                    sum += depth + rows;
                    count++;
                }
        return sum / Math.Max(count, 1);
    }

    /// <summary>
    /// Covered cells go by the liquid that they are joined to, or they would be dark patches in a shallow lake. False when no
    /// more of them has such a neighbour.
    /// </summary>
    bool TakeFromNeighbours()
    {
        int left = 0;
        for (int index = 0; index < covered.Count; index++)
        {
            var cell = covered[index];
            if (FromNeighbour(cell) is { } depth) ofFloor[cell.Index] = depth;
            else covered[left++] = cell;
        }
        bool hasLearned = left < covered.Count;
        covered.RemoveRange(left, covered.Count - left);
        return hasLearned;
    }

    float? FromNeighbour(Cell cell)
    {
        if ((Known(cell.Left) ?? Known(cell.Right)) is { } beside) return beside;
        if (Known(cell.Above) is { } above) return Math.Min(above + 1, Deep);
        if (Known(cell.Below) is not { } below) return null;
        return below < Deep ? below - 1 : Deep;
    }

    float? Known(Cell cell) => cell.Exists && ofFloor.TryGetValue(cell.Index, out float depth) ? depth : null;

    /// <summary>A gush fills cells on its way down, and would flash as dark as a lake. It keeps the colour of a stream.</summary>
    bool StandsFree(Cell cell) => IsDry(cell.Left) && IsDry(cell.Right);

    bool IsDry(Cell cell) => cell is { Exists: true, IsFullBlock: false } && volumeOf(cell) == 0;

    float? StraightUp(Cell cell)
    {
        for (int rows = 0; rows < Deep; rows++, cell = cell.Above)
            if (volumeOf(cell.Above) == 0 || StandsFree(cell.Above))
                return cell.Above.IsFullBlock ? null : rows + volumeOf(cell) / (float)byte.MaxValue;
        return Deep;
    }
}
