namespace ThornveilTileSystem;

/// <summary>Puts a tile into its cells and links them. What is in the way ends a placement, unless it is forced to dig.</summary>
[In<TileGroup>, After<TileDigSystem>]
public sealed class TilePlaceSystem : TileSystem
{
    [Gate] readonly Query requests = new Query().All<TilePlaceComponent>().None<TileDigComponent, ReRenderTileSignComponent>();

    protected override void Update(TileGrid grid)
    {
        foreach (var entity in requests.Snapshot())
            if (TryAnswer(grid[entity], Entities.Get<TilePlaceComponent>(entity))) grid[entity].EndPlacement();
    }

    /// <summary>False while the request waits for its cells; true when it is placed or given up.</summary>
    static bool TryAnswer(Cell root, TilePlaceComponent request)
    {
        var footprint = Footprint.For(root, request.tileId);
        Cell[] cells = [.. footprint.Cells];
        if (!cells.All(cell => cell.Exists)) return true;
        if (cells.Any(cell => cell.IsChanging)) return false;

        if (cells.All(cell => cell.IsEmpty))
        {
            Place(footprint, request);
            return true;
        }

        if (!request.force) return true;
        if (!request.digDropsWhenRemoving && GrowsOutOf(root, cells))
        {
            root.Remove<UpdateInterval>();
            root.Remove<TileExtraDataComponent>();
            Place(footprint, request);
            return true;
        }

        foreach (var obstacle in cells.Where(cell => !cell.IsEmpty).Select(cell => cell.Root))
            if (!obstacle.Has<TileDigComponent>()) obstacle.Add(new TileDigComponent(request.digDropsWhenRemoving));
        return false;
    }

    /// <summary>A plant grows where it stands: dug up first, it would be gone from the picture for some frames.</summary>
    static bool GrowsOutOf(Cell plant, Cell[] cells) =>
        cells.All(cell => cell.IsEmpty || cell.Root == plant) && Footprint.Of(plant).Cells.All(cells.Contains);

    static void Place(Footprint footprint, TilePlaceComponent request)
    {
        var type = ConfigManager.GetTileTypeById(request.tileId);
        var state = ConfigManager.GetTileStateById(request.tileId);
        foreach (var cell in footprint.Cells) cell.RequestChange(type, state);
        if (footprint.IsLarge) footprint.Link();
        footprint.Root.Mark<TileMadeByPlayerComponent>(request.madeByPlayer);
    }
}
