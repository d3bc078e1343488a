namespace ThornveilTileSystem;

/// <summary>Takes a built wall down, drops it, and brings back what nature had behind it.</summary>
[In<TileGroup>, After<WallChangeSystem>]
public sealed class WalleDigSystem : TileSystem
{
    [Gate] readonly Query requests = new Query().All<WallDigComponent>();

    protected override void Update(TileGrid grid)
    {
        foreach (var entity in requests.Snapshot())
        {
            var cell = grid[entity];
            var request = Entities.Get<WallDigComponent>(entity);
            cell.Remove<WallDigComponent>();

            // A wall that is already on its way out has dropped once.
            if (!cell.HasBuiltWall || cell.Has<WallTypeChangeComponent>()) continue;
            Drops.Throw(cell.WallId, 1, cell.Center);
            Drops.PlayItemPop(cell.Center);
            cell.RequestWallChange(request.restoreWallType, 0);
        }
    }
}
