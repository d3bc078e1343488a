using Thornveil.MapEditor;
using ThornveilTileSystem;

namespace ThornveilRenderCameraSystem;

/// <summary>
/// Puts a view on each cell that asks for one. The view it replaces stays until then, so a growing tree never blinks.
/// </summary>
[In<PictureGroup>, After<RenderTileSystem>, Before<ReRenderTileSystem>]
public sealed class RenderTileGameObjectSystem : TileSystem
{
    [Gate] readonly Query requests = new Query().All<RenderTileSignComponent, AddRenderTileGameObject>();

    protected override void Update(TileGrid grid)
    {
        foreach (var entity in requests.Snapshot())
        {
            var cell = grid[entity];
            Commands.Remove<AddRenderTileGameObject>(entity);
            cell.ReleaseView();
            if (!cell.Data.HaveGameObject)
            {
                cell.Remove<HaveGameObject>();
                cell.Remove<HaveGameObjectBefore>();
            }
            else if (TileViews.Place(cell, IsSnowy(cell), Tiles.ViewParent) is { } view)
                Tiles.AddTileGoAtTileIndex(cell.Index, view);
        }
    }

    bool IsSnowy(Cell cell) =>
        !WorldTileContextResolver.IsEditorWorld(World)
        && BiomeManager.GetBiomeType(cell.I, cell.J) == BiomeType.SnowMountain;
}
