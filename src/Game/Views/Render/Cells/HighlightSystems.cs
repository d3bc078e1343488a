using ThornveilTileSystem;

namespace ThornveilRenderCameraSystem;

// The tile that the player would use is moved to the layer that gets an outline. A request for a tile that has no picture
// yet stays on its cell until it has one, or until the highlight is taken back.

[In<PictureGroup>, After<RetiredPictureSystem>]
public sealed class RenderAddTileHightLightSystem : TileSystem
{
    [Gate] readonly Query requests = new Query().All<AddTileHightlightComponent>();

    protected override void Update(TileGrid grid)
    {
        foreach (var entity in requests.Snapshot())
            if (TryHighlight(grid[entity])) Entities.Remove<AddTileHightlightComponent>(entity);
    }

    bool TryHighlight(Cell cell)
    {
        if (cell.Has<HaveGameObject>())
        {
            var view = Tiles.GetTileGoByTileIndex(cell.Index)?.Get<SurfaceBase>();
            view?.Highlighted = true;
            return view is not null;
        }

        var entity = cell.GetOrDefault<RenderTileSignComponent>().entity;
        if (!Entities.Has<CellPictureComponent>(entity)) return false;
        ref var picture = ref Entities.Get<CellPictureComponent>(entity);
        if (!Entities.Has<PreLayerComponent>(entity)) Entities.Add(entity, new PreLayerComponent(picture.layer));
        picture.layer = RenderLayers.TileHighLight;
        return true;
    }
}

[In<PictureGroup>, After<RenderAddTileHightLightSystem>]
public sealed class RenderRemoveTileHightLightSystem : TileSystem
{
    [Gate] readonly Query requests = new Query().All<RemoveTileHightlightComponent>();

    protected override void Update(TileGrid grid)
    {
        foreach (var entity in requests.Snapshot())
        {
            Entities.Remove<RemoveTileHightlightComponent>(entity);
            Entities.Remove<AddTileHightlightComponent>(entity);
            Tiles.GetTileGoByTileIndex(grid[entity].Index)?.Get<SurfaceBase>()?.Highlighted = false;

            var picture = Entities.GetOrDefault<RenderTileSignComponent>(entity).entity;
            if (!Entities.TryGet(picture, out PreLayerComponent before)) continue;
            Entities.Get<CellPictureComponent>(picture).layer = before.layer;
            Entities.Remove<PreLayerComponent>(picture);
        }
    }
}
