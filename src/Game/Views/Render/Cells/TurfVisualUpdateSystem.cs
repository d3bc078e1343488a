namespace ThornveilTileSystem;

/// <summary>
/// Turf has grown or withered: the block keeps its render entity, and it and the two beside it redo their strips.
/// </summary>
[In<PictureGroup>]
public sealed class TurfVisualUpdateSystem : TileSystem
{
    [Gate] readonly Query grown = new Query().All<TurfVisualUpdateComponent>();

    protected override void Update(TileGrid grid)
    {
        foreach (var entity in grown.Snapshot())
        {
            Entities.Remove<TurfVisualUpdateComponent>(entity);
            for (int side = -1; side <= 1; side++)
            {
                var cell = grid[entity].Offset(0, side);
                if (cell.GetOrDefault<RenderTileSignComponent>().entity is { IsNone: false } picture)
                    Commands.Add(picture, RenderTileMatUpdateComponent.Of(cell));
            }
        }
    }
}
