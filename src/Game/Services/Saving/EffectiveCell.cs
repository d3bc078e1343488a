namespace Thornveil;

/// <summary>
/// A cell as it will be once the changes on their way have come through. A save stores that, because their other half
/// has happened already: the dug chest has thrown its contents out, the placed brick has left the bag.
/// </summary>
readonly record struct EffectiveCell(int Index, BlockRecord Block, bool IsRoot, byte Shape, byte[]? ExtraData)
{
    /// <summary>The given cells and all that have a change on its way, by ascending index.</summary>
    public static List<EffectiveCell> AllOf(TileGrid grid, IEnumerable<Cell> changed)
    {
        var changing = grid.Entities.Query()
            .Any<TileTypeChangeComponent, WallTypeChangeComponent, WallPlaceComponent>();
        var poured = grid.Entities.Query().Any<LiquidWaterAddBufferData, LiquidLavaAddBufferData>();
        var harvested = CellsIn(grid.Entities.Query().All<TileExtraDataChangeComponent>()).Where(IsHarvested);

        var effective = new SortedDictionary<int, EffectiveCell>();
        foreach (var cell in changed.Concat(CellsIn(changing)).Concat(CellsIn(poured)).Concat(harvested))
            effective[cell.Index] = Of(cell);
        foreach (var root in CellsIn(grid.Entities.Query().All<TilePlaceComponent>()))
            foreach (var cell in PlacedAt(root)) effective[cell.Index] = cell;
        return [.. effective.Values];

        IEnumerable<Cell> CellsIn(Query query) => query.ToList().Select(entity => grid[entity]);
    }

    static EffectiveCell Of(Cell cell)
    {
        var (type, state) = cell.Effective;
        var block = BlockOf(cell, type, state);
        if (type == TileTypeConst.Empty) return new(cell.Index, block, IsRoot: false, Shape: 0, ExtraData: null);

        byte[]? bytes = IsHarvested(cell) ? cell.GetOrDefault<TileExtraDataComponent>().data : cell.OwnExtraData;
        return new(cell.Index, block, cell.Has<TileRootComponent>(), cell.Shape, bytes);
    }

    /// <summary>None while something is still in its way.</summary>
    static IEnumerable<EffectiveCell> PlacedAt(Cell root)
    {
        var footprint = Footprint.For(root, root.GetOrDefault<TilePlaceComponent>().tileId);
        if (!footprint.Cells.All(cell => cell is { Exists: true, Effective.Type: TileTypeConst.Empty })) return [];

        return footprint.Cells.Select(cell => new EffectiveCell(
            cell.Index, BlockOf(cell, footprint.Tile.Type, footprint.Tile.State),
            IsRoot: footprint.IsLarge && cell == root,
            cell.GetOrDefault<TileShapeChangeComponent>().shape, cell.GetOrDefault<TileExtraDataChangeComponent>().data));
    }

    static BlockRecord BlockOf(Cell cell, short type, byte state)
    {
        var (wallType, wallState) = WallOf(cell);

        // A block drives the liquid out. Stored with it, it would be taken for damage and give way to the liquid.
        return cell.Grid.FindRecord(type, state) is { IsFullBlock: true }
            ? new(type, state, wallType, wallState, 0, 0)
            : new(
                type, state, wallType, wallState, cell.EffectiveVolume(LiquidKind.Water), cell.EffectiveVolume(LiquidKind.Lava));
    }

    static (short Type, byte State) WallOf(Cell cell) =>
        cell.TryGet(out WallPlaceComponent placement) && !cell.HasBuiltWall && !cell.Has<WallTypeChangeComponent>()
            ? (ConfigManager.GetWallTypeById(placement.wallId), ConfigManager.GetWallStateById(placement.wallId))
            : cell.EffectiveWall;

    /// <summary>Here the change comes first and the fruit falls after it, so the save keeps it on the plant.</summary>
    static bool IsHarvested(Cell cell) =>
        cell.Data.GenFruits && cell.TryGet(out TileExtraDataChangeComponent change) && !new TileFruitData(change.data).HasFruit;
}
