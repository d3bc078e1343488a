namespace Thornveil;

/// <summary>A box of cells; the minima belong to it, the maxima do not.</summary>
public readonly record struct CellWindow(int MinI, int MaxI, int MinJ, int MaxJ)
{
    public bool IsEmpty => MinI >= MaxI || MinJ >= MaxJ;

    public Rect Area => new(MinJ, MinI, MaxJ - MinJ, MaxI - MinI);

    public static Query Cameras() => new Query().All<Position, RenderCameraSizeComponent>();

    /// <summary>The cells that get a picture, around the first of the <see cref="Cameras"/>; null without one.</summary>
    public static CellWindow? Around(Query cameras, EntityManager entities)
    {
        if (!cameras.TryFirst(out var camera)) return null;
        var area = entities.Get<RenderCameraSizeComponent>(camera).WindowAround(entities.Get<Position>(camera).XY);
        return new((int)area.Bottom, (int)area.Top, (int)area.Left, (int)area.Right);
    }

    public CellWindow Grow(int rows, int columns) => new(MinI - rows, MaxI + rows, MinJ - columns, MaxJ + columns);

    public CellWindow Within(TileGrid grid) =>
        new(Math.Max(MinI, 0), Math.Min(MaxI, grid.Height), Math.Max(MinJ, 0), Math.Min(MaxJ, grid.Width));

    public bool Contains(Cell cell) => cell.I >= MinI && cell.I < MaxI && cell.J >= MinJ && cell.J < MaxJ;

    /// <summary>1 for a cell at the edge, 2 for one next to that, and so on.</summary>
    public int DepthOf(Cell cell)
    {
        int amongRows = Math.Min(cell.I + 1 - MinI, MaxI - cell.I);
        int amongColumns = Math.Min(cell.J + 1 - MinJ, MaxJ - cell.J);
        return Math.Min(amongRows, amongColumns);
    }

    /// <summary>Whether any cell of a large tile lies inside.</summary>
    public bool Touches(Cell root, Occupation footprint) =>
        root.I + footprint.MaxI >= MinI && root.I + footprint.MinI < MaxI
        && root.J + footprint.MaxJ >= MinJ && root.J + footprint.MinJ < MaxJ;
}
