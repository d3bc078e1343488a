namespace Thornveil;

/// <summary>The cells that a tile covers when its root stands on a given cell, and the four rims around them.</summary>
public readonly record struct Footprint(Cell Root, TileData Tile)
{
    static readonly Occupation OneCell = new([new(0, 0)]);

    /// <summary>Of the tile that stands on the cell now.</summary>
    public static Footprint Of(Cell cell) => new(cell.Root, cell.Data);

    public static Footprint For(Cell root, int tileId) => new(root, ConfigManager.Instance.GetTileDataByTileId(tileId));

    public bool IsLarge => Tile.OccupationData is not null;

    /// <summary>The root first.</summary>
    public IEnumerable<Cell> Cells => Rim(0, 0);

    /// <summary>All cells but the root.</summary>
    public IEnumerable<Cell> Parts => Cells.Skip(1);

    public IEnumerable<Cell> Below => Rim(-1, 0);
    public IEnumerable<Cell> Above => Rim(1, 0);
    public IEnumerable<Cell> Left => Rim(0, -1);
    public IEnumerable<Cell> Right => Rim(0, 1);
    public IEnumerable<Cell> Around => [.. Above, .. Below, .. Left, .. Right];

    public int Width => Shape.MaxJ - Shape.MinJ + 1;

    public Vector2 Center => Root.Center + new Vector2(Shape.MinJ + Shape.MaxJ, Shape.MinI + Shape.MaxI) / 2;

    Occupation Shape => Tile.OccupationData ?? OneCell;

    /// <summary>Writes the tile into its cells as if the world had been made with it, and returns the root.</summary>
    public Cell Write()
    {
        if (IsLarge) Link();
        foreach (var cell in Cells)
        {
            cell.Write(Tile.Type, Tile.State);
            cell.Initialize();
        }
        return Root;
    }

    /// <summary>Ties the root and the other cells to each other, at once. All of them must exist.</summary>
    public void Link()
    {
        Cell[] parts = [.. Parts];
        Root.Remove<TilePartComponent>();
        Root.Add(new TileRootComponent([.. parts.Select(part => part.Entity)]));
        foreach (var part in parts)
        {
            part.Remove<TileRootComponent>();
            part.Add(new TilePartComponent(Root.Entity));
        }
    }

    /// <summary>
    /// The cells one step beyond the outermost row or column in a direction; without a step, the cells
    /// themselves.
    /// </summary>
    IEnumerable<Cell> Rim(int up, int right)
    {
        var shape = Shape;
        var (outerRow, outerColumn) = (up > 0 ? shape.MaxI : shape.MinI, right > 0 ? shape.MaxJ : shape.MinJ);
        foreach (var (i, j) in shape.Offsets)
        {
            bool isOutermost = (up == 0 || i == outerRow) && (right == 0 || j == outerColumn);
            if (isOutermost) yield return Root.Offset(i + up, j + right);
        }
    }
}
