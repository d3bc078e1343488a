using System.Runtime.CompilerServices;
using Thornveil.MapEditor;
using ThornveilTileSystem;

namespace ThornveilRenderCameraSystem;

// Render entities that ask for it choose their pieces. The pieces are drawn in this same frame, so a picture is never seen
// unfinished.

[In<PictureGroup>, After<RenderTileSystem>, Before<RemoveRenderTileSystem>]
public sealed class RenderTileMatUpdateSystem : EntitySystem
{
    [Gate] readonly Query requests = new Query().All<RenderTileMatUpdateComponent, CellPictureComponent>();

    protected override void OnUpdate()
    {
        if (TileManager.Current?.Grid is { } grid && grid.Entities == Entities) Compose(grid);
        else if (WorldTileContextResolver.IsEditorWorld(World))
        {
            Debug.LogError("[MapEditor] RenderTileMatUpdateSystem 缺少 TileManager 上下文，已停止");
            Enabled = false;
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void Compose(TileGrid grid)
    {
        foreach (var entity in requests.Snapshot())
        {
            var (cell, look, _) = Entities.Get<CellPictureComponent>(entity);
            var same = Entities.Get<RenderTileMatUpdateComponent>(entity).same;
            Entities.Remove<RenderTileMatUpdateComponent>(entity);
            if (!Entities.Exists(cell)) continue;

            look.Compose(new CellSketch(grid[cell], same, same, Entities.EnsureList<CellPiece>(entity)));
            if (look is LampLook) Entities.Add(cell, new TileLightSWComponent(LampLook.IsLit(grid[cell])));
        }
    }
}

[In<PictureGroup>, After<RenderWallSystem>, Before<RemoveRenderTileSystem>]
public sealed class RenderWallMatUpdateSystem : TileSystem
{
    [Gate] readonly Query requests = new Query().All<RenderWallMatUpdateComponent, CellPictureComponent>();

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    protected override void Update(TileGrid grid)
    {
        foreach (var entity in requests.Snapshot())
        {
            var (cell, look, _) = Entities.Get<CellPictureComponent>(entity);
            var (same, link) = Entities.Get<RenderWallMatUpdateComponent>(entity);
            Entities.Remove<RenderWallMatUpdateComponent>(entity);
            if (Entities.Exists(cell))
                look.Compose(new CellSketch(grid[cell], same, link, Entities.EnsureList<CellPiece>(entity)));
        }
    }
}
