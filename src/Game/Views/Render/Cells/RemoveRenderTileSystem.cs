using ThornveilTileSystem;

namespace ThornveilRenderCameraSystem;

/// <summary>Cells that have left the window lose their pictures. A large tile goes when all of it has left.</summary>
[In<PictureGroup>, After<RenderWallSystem>]
public sealed class RemoveRenderTileSystem : CellWindowSystem
{
    readonly Query rendered = new Query().Any<RenderTileSignComponent, RenderWallSignComponent>()
        .None<AddRenderTileSignComponent, AddRenderWallSignComponent, TileStateChangeComponent, TileTypeChangeComponent>();

    internal static void Strip(CommandBuffer commands, Cell cell)
    {
        commands.Destroy(cell.GetOrDefault<RenderTileSignComponent>().entity);
        commands.Destroy(cell.GetOrDefault<RenderWallSignComponent>().entity);
        commands.Remove<RenderTileSignComponent>(cell.Entity);
        commands.Remove<RenderWallSignComponent>(cell.Entity);
        commands.Remove<HasRenderTileEcsObjectComponent>(cell.Entity);
        cell.Remove<AddRenderTileGameObject>();
        cell.ReleaseView();
    }

    protected override void Update(TileGrid grid, CellWindow window)
    {
        if (window.Within(grid).IsEmpty) return;
        foreach (var entity in rendered)
        {
            var cell = grid[entity];
            if (window.Contains(cell)) continue;
            if (cell.TryGet(out TileRootComponent root)) RemoveLargeTile(cell, root.partData, window);
            else if (!cell.Has<TilePartComponent>() || !cell.Root.Has<RenderTileSignComponent>()) Strip(Commands, cell);
        }
    }

    void RemoveLargeTile(Cell root, Entity[] parts, CellWindow window)
    {
        if (root.Data.OccupationData is { } footprint && window.Touches(root, footprint)) return;
        Strip(Commands, root);
        foreach (var part in parts) Commands.Add<RemoveRenderTilePartSignComponent>(part);
    }
}

[In<PictureGroup>, After<RemoveRenderTileSystem>]
public sealed class RemoveRenderTilePartSystem : TileSystem
{
    [Gate]
    readonly Query left =
        new Query().All<RemoveRenderTilePartSignComponent>().None<AddRenderTileSignComponent, AddRenderWallSignComponent>();

    protected override void Update(TileGrid grid)
    {
        foreach (var part in left)
        {
            RemoveRenderTileSystem.Strip(Commands, grid[part]);
            Commands.Remove<RemoveRenderTilePartSignComponent>(part);
        }
    }
}
