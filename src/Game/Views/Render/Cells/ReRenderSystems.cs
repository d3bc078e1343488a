using System.Runtime.CompilerServices;
using ThornveilTileSystem;

namespace ThornveilRenderCameraSystem;

// A changed cell asks for a new picture, and its neighbours choose their borders anew. Until the new one is there it keeps its
// sign and its old picture: it has not left the view.

[In<PictureGroup>, After<RenderTileSystem>, After<TurfVisualUpdateSystem>, Before<RemoveRenderTileSystem>]
public sealed class ReRenderTileSystem : TileSystem
{
    [Gate] readonly Query changed = new Query().All<ReRenderTileSignComponent>().None<AddRenderTileSignComponent>();

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    protected override void Update(TileGrid grid)
    {
        foreach (var entity in changed)
        {
            var cell = grid[entity];
            Commands.Remove<ReRenderTileSignComponent>(entity);
            Commands.Remove<HasRenderTileEcsObjectComponent>(entity);
            if (cell.Has<RenderTileSignComponent>()) Commands.Add<AddRenderTileSignComponent>(entity);
            for (int number = 0; number < Neighbourhood.Count; number++)
                Commands.Add<ReRenderLinkTileSignComponent>(cell.Neighbour(number).Entity);

            if (!cell.Has<HaveGameObjectBefore>()) continue;
            Commands.Remove<HaveGameObjectBefore>(entity);
            if (!cell.Data.HaveGameObject) cell.ReleaseView();
        }
    }
}

[In<PictureGroup>, After<RenderWallSystem>, Before<RemoveRenderTileSystem>]
public sealed class ReRenderWallSystem : TileSystem
{
    [Gate] readonly Query changed = new Query().All<ReRenderWallSignComponent>().None<AddRenderWallSignComponent>();

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    protected override void Update(TileGrid grid)
    {
        foreach (var entity in changed)
        {
            var cell = grid[entity];
            Commands.Remove<ReRenderWallSignComponent>(entity);
            if (cell.Has<RenderWallSignComponent>()) Commands.Add<AddRenderWallSignComponent>(entity);
            // A torch stands in front of a wall, and leans out from a block where there is none.
            Commands.Add<ReRenderLinkTileSignComponent>(entity);
            for (int number = 0; number < Neighbourhood.Count; number++)
                Commands.Add<ReRenderLinkWallSignComponent>(cell.Neighbour(number).Entity);
        }
    }
}
