namespace Thornveil;

/// <summary>Works out from the cells what a damaged side file should have said.</summary>
static class Mending
{
    /// <summary>
    /// Links the large tile on a cell that has no links; false when there is none. Asked for the cells in ascending
    /// order it cannot go wrong, because the first loose cell must be the first cell of its tile.
    /// </summary>
    public static bool TryFindRoot(Cell first)
    {
        if (first.Data.OccupationData is not { } shape || !IsLoose(first)) return false;
        var offset = shape.Offsets.MinBy(offset => (offset.I, offset.J));
        var footprint = new Footprint(first.Offset(-offset.I, -offset.J), first.Data);
        if (!footprint.IsLarge || !footprint.Cells.All(cell => cell.TileId == first.TileId && IsLoose(cell))) return false;
        footprint.Link();
        return true;
    }

    /// <summary>Digging leaves nature's walls where they are, so they still show how high the ground once lay.</summary>
    public static ushort GroundRowOf(TileGrid grid, int column)
    {
        var cell = grid[grid.Height - 1, column];
        while (cell.I > 0 && !(IsGround(cell) && IsDeep(cell))) cell = cell.Below;
        return (ushort)cell.I;

        // The crown of a huge tree has earth in it too, but air below.
        static bool IsDeep(Cell top) =>
            Enumerable.Range(1, top.I / 4).Count(depth => !IsGround(top.Offset(-depth, 0))) <= top.I / 16;

        static bool IsGround(Cell cell) => (cell.HasWall && !cell.HasBuiltWall)
            || TurfGrowthRules.IsGrowthType(cell.Type) || cell.TileId == TileIds.Sand;
    }

    /// <summary>On the ground in the middle of the first savanna, as (column, row).</summary>
    public static Vector2 BirthTile(ushort[] groundRows)
    {
        int column = Math.Min((BiomeManager.SAVANNA_LEFT_MIN + BiomeManager.SAVANNA_LEFT_MAX) / 2, groundRows.Length / 2);
        return new(column, groundRows[column] + 1);
    }

    static bool IsLoose(Cell cell) => !cell.Has<TileRootComponent>() && !cell.Has<TilePartComponent>();
}
