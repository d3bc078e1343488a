namespace ThornveilRenderCameraSystem;

/// <summary>
/// Destroys the render entities that their cell no longer names: a changed cell has named the successor, in the very frame in
/// which the neighbours redo their borders.
/// </summary>
[In<PictureGroup>, After<RemoveRenderTilePartSystem>, After<RenderTileMatUpdateSystem>, After<RenderWallMatUpdateSystem>]
public sealed class RetiredPictureSystem : EntitySystem
{
    [Gate] readonly Query pictures = new Query().All<CellPictureComponent>();

    protected override void OnUpdate()
    {
        foreach (var picture in pictures.Snapshot())
        {
            var (cell, look, _) = Entities.Get<CellPictureComponent>(picture);
            var named = look.IsWall
                ? Entities.GetOrDefault<RenderWallSignComponent>(cell).entity
                : Entities.GetOrDefault<RenderTileSignComponent>(cell).entity;
            if (named != picture) Entities.Destroy(picture);
        }
    }
}
