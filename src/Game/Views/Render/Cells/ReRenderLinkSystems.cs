using System.Runtime.CompilerServices;
using ThornveilTileSystem;

namespace ThornveilRenderCameraSystem;

// The picture of a cell beside a change stays, and is told who its neighbours are now. These run before the systems that
// set the tags, so that the tag of a further change is put on after the one that is served here has been taken off.

[In<PictureGroup>, After<RenderTileSystem>, Before<ReRenderTileSystem>]
public sealed class ReRenderLinkTileSystem : TileSystem
{
    [Gate] readonly Query beside = new Query().All<ReRenderLinkTileSignComponent>().None<AddRenderTileSignComponent>();

    /// <summary>A platform that has found its piece; the shape is on the cell from the next frame on.</summary>
    [Gate] readonly Query reshaped = new Query().All<TileShapeChangeComponent, HasRenderTileEcsObjectComponent>();

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    protected override void Update(TileGrid grid)
    {
        foreach (var cell in beside)
        {
            Commands.Remove<ReRenderLinkTileSignComponent>(cell);
            Refresh(grid[cell]);
        }
        foreach (var cell in reshaped) Refresh(grid[cell]);
    }

    void Refresh(Cell cell)
    {
        if (cell.GetOrDefault<RenderTileSignComponent>().entity is { IsNone: false } picture)
            Commands.Add(picture, RenderTileMatUpdateComponent.Of(cell));
    }
}

[In<PictureGroup>, After<RenderWallSystem>, Before<ReRenderWallSystem>]
public sealed class ReRenderLinkWallSystem : TileSystem
{
    [Gate] readonly Query beside = new Query().All<ReRenderLinkWallSignComponent>().None<AddRenderWallSignComponent>();

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    protected override void Update(TileGrid grid)
    {
        foreach (var cell in beside)
        {
            Commands.Remove<ReRenderLinkWallSignComponent>(cell);
            if (Entities.GetOrDefault<RenderWallSignComponent>(cell).entity is { IsNone: false } picture)
                Commands.Add(picture, RenderWallMatUpdateComponent.Of(grid[cell]));
        }
    }
}
