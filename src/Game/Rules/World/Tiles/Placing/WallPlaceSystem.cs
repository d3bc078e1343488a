namespace ThornveilTileSystem;

/// <summary>Puts a wall up, over a natural one if need be. A built wall ends the placement, unless it is forced to dig.</summary>
[In<TileGroup>, After<WalleDigSystem>]
public sealed class WallPlaceSystem : TileSystem
{
    [Gate]
    readonly Query requests = new Query().All<WallPlaceComponent>()
        .None<WallDigComponent, WallTypeChangeComponent, ReRenderWallSignComponent>();

    protected override void Update(TileGrid grid)
    {
        foreach (var entity in requests.Snapshot())
        {
            var cell = grid[entity];
            var (wallId, force) = Entities.Get<WallPlaceComponent>(entity);
            if (cell.HasBuiltWall && force)
            {
                cell.Add(new WallDigComponent(dropItem: true));
                continue;
            }

            cell.Remove<WallPlaceComponent>();
            if (!cell.HasBuiltWall)
                cell.RequestWallChange(ConfigManager.GetWallTypeById(wallId), ConfigManager.GetWallStateById(wallId));
        }
    }
}
