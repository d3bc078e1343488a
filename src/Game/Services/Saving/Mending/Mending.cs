namespace Thornveil;

/// <summary>Works out from the cells what a damaged side file should have said.</summary>
static class Mending
{
    const int MaxWandering = 15;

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

    /// <summary>
    /// Digging leaves nature's walls where they are, so they still show how high the ground once lay. The crown of a huge
    /// tree has earth in it too, but stands far above the rows in which the lowlands wander.
    /// </summary>
    public static ushort GroundRowOf(TileGrid grid, int column)
    {
        bool isLowland = BiomeManager.BandOf(column) != BiomeType.SnowMountain;
        int highest = isLowland ? ConfigManager.GROUND_RANDOM_MAX_HEIGHT + MaxWandering : grid.Height;
        var cell = grid[Math.Min(highest, grid.Height - 1), column];
        while (cell.I > 0 && !IsGround(cell)) cell = cell.Below;
        return (ushort)cell.I;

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
