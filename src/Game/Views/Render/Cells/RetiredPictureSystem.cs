namespace ThornveilRenderCameraSystem;

/// <summary>
/// Destroys the render entities that their cell no longer names. One whose cell still waits for its successor stays,
/// so that a changed cell never flashes empty, and goes in the very frame in which the neighbours redo their borders.
/// </summary>
[In<PictureGroup>, After<RemoveRenderTilePartSystem>, After<RenderTileMatUpdateSystem>, After<RenderWallMatUpdateSystem>]
public sealed class RetiredPictureSystem : EntitySystem
{
    [Gate] readonly Query pictures = new Query().All<CellPictureComponent>();
    readonly Query cameras = RenderWindow.Cameras();

    protected override void OnUpdate()
    {
        var grid = TileManager.Current?.Grid ?? TileGrid.Empty;
        var window = RenderWindow.Around(cameras, Entities) ?? default;
        foreach (var picture in pictures.Snapshot())
        {
            var (cell, look, _) = Entities.Get<CellPictureComponent>(picture);
            bool stays = NamedBy(cell, look.IsWall) is { } named
                ? named == picture
                : Entities.Exists(cell) && window.Contains(grid[cell]);
            if (!stays) Entities.Destroy(picture);
        }
    }

    Entity? NamedBy(Entity cell, bool isWall)
    {
        if (isWall) return Entities.TryGet(cell, out RenderWallSignComponent wall) ? wall.entity : null;
        return Entities.TryGet(cell, out RenderTileSignComponent tile) ? tile.entity : null;
    }
}
