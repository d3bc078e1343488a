namespace Thornveil;

/// <summary>
/// Ties the cells of large tiles together after they were written one by one. Links that are whole stay; the other
/// cells are claimed in reading order from the lower left, so that equal tiles side by side do not share a cell.
/// </summary>
public static class CrossTileLinks
{
    public static void Repair(TileGrid grid, int firstI, int firstJ, int height, int width)
    {
        // A box that begins inside a run of equal tiles would cut them up in the wrong places.
        while (grid.Box(firstI, firstJ, height, 1).Any(cell => ContinuesRun(cell, cell.Left)))
        {
            firstJ--;
            width++;
        }
        while (grid.Box(firstI, firstJ, 1, width).Any(cell => ContinuesRun(cell, cell.Below)))
        {
            firstI--;
            height++;
        }

        foreach (var cell in grid.Box(firstI, firstJ, height, width))
        {
            if (!IsLoose(cell)) continue;
            Untie(cell.Root);
            cell.Remove<TilePartComponent>();
            if (TryFindCanonicalCrossTileRoot(cell, out var footprint)) Claim(footprint);
        }
    }

    /// <summary>The root lists exactly the cells of its footprint, and each of them is the same tile and points back.</summary>
    public static bool IsWhole(Cell root)
    {
        if (!root.TryGet(out TileRootComponent links) || LargeTileOn(root) is not { } tile) return false;
        var parts = new Footprint(root, tile).Parts;
        return parts.Select(part => part.Entity).SequenceEqual(links.partData)
            && parts.All(part => part.Effective == root.Effective && part.Root == root);
    }

    /// <summary>The root and those of its parts that still point at it.</summary>
    public static IEnumerable<Cell> CellsOf(Cell root) =>
        (root.GetOrDefault<TileRootComponent>().partData ?? [])
        .Select(part => root.Grid[part]).Where(part => part.Root == root).Prepend(root);

    static TileData? LargeTileOn(Cell cell)
    {
        var (type, state) = cell.Effective;
        var tile = cell.Grid.FindRecord(type, state);
        return tile?.OccupationData is null ? null : tile;
    }

    static bool IsLoose(Cell cell)
    {
        if (LargeTileOn(cell) is null) return false;
        bool isPartOfAWhole = IsWhole(cell.Root) && CellsOf(cell.Root).Contains(cell);
        return !isPartOfAWhole;
    }

    static bool ContinuesRun(Cell cell, Cell before) => cell.Effective == before.Effective && IsLoose(cell) && IsLoose(before);

    /// <summary>Of all ways to lay the tile over loose cells of its kind and this one, the lowest, then the leftmost.</summary>
    static bool TryFindCanonicalCrossTileRoot(Cell cell, out Footprint found)
    {
        var tile = LargeTileOn(cell)!;
        found = tile.OccupationData!.Offsets
            .Select(offset => new Footprint(cell.Offset(-offset.I, -offset.J), tile))
            .Where(footprint => footprint.Cells.All(other => other.Effective == cell.Effective && IsLoose(other)))
            .OrderBy(footprint => footprint.Root.Index)
            .FirstOrDefault();
        return found.Tile is not null;
    }

    static void Claim(Footprint footprint)
    {
        foreach (var cell in footprint.Cells) Untie(cell.Root);
        footprint.Link();
    }

    static void Untie(Cell root)
    {
        if (IsWhole(root)) return;
        foreach (var cell in CellsOf(root)) cell.Remove<TilePartComponent>();
        root.Remove<TileRootComponent>();
    }
}
