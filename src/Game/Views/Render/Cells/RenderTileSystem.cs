using System.Runtime.CompilerServices;
using ThornveilTileSystem;

namespace ThornveilRenderCameraSystem;

/// <summary>Serves the cells that ask for their tile's picture: with a render entity, a scene object, or nothing.</summary>
[In<PictureGroup>, After<AddRenderTileSignSystem>]
public sealed class RenderTileSystem : TileSystem
{
    [Gate] readonly Query requests = new Query().All<AddRenderTileSignComponent>();

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    protected override void Update(TileGrid grid)
    {
        foreach (var entity in requests)
        {
            Commands.Remove<AddRenderTileSignComponent>(entity);
            Serve(grid[entity]);
        }
    }

    void Serve(Cell cell)
    {
        bool isPart = cell.Has<TilePartComponent>();
        if (isPart) AskForRoot(cell.Root);

        var look = !isPart && cell.Has<HaveEcsObject>() && cell.Data.HaveEcsObject
            ? CellLooks.OfTile(cell.Type, cell.State)
            : null;
        Commands.Add(cell.Entity, new RenderTileSignComponent(look is null ? Entity.None : CreatePicture(cell, look)));

        if (!isPart && cell.Has<HaveGameObject>() && cell.Data.HaveGameObject) Commands.Add<AddRenderTileGameObject>(cell.Entity);
        else cell.ReleaseView();
    }

    /// <summary>A large tile is drawn by its root alone, which may lie outside the window.</summary>
    void AskForRoot(Cell root)
    {
        if (root.Has<RenderTileSignComponent>() || root.Has<AddRenderTileSignComponent>()) return;
        Commands.Add<AddRenderTileSignComponent>(root.Entity);
        Commands.Add<AddRenderWallSignComponent>(root.Entity);
    }

    Entity CreatePicture(Cell cell, CellLook look)
    {
        int layer = cell.Data.IsPlacement ? GameLayers.TILE_BACK_LAYER : GameLayers.TILE_FRONT_LAYER;
        var picture = look.CreateEntity(Commands, cell, GameLayers.GetPosZ(cell.J, layer));
        Commands.Add(picture, RenderTileMatUpdateComponent.Of(cell));
        Commands.Add<HasRenderTileEcsObjectComponent>(cell.Entity);
        return picture;
    }
}
