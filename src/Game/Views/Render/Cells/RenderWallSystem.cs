using System.Runtime.CompilerServices;
using ThornveilTileSystem;

namespace ThornveilRenderCameraSystem;

/// <summary>Serves the cells that ask for their wall's picture. A wall behind a tile that hides it gets none.</summary>
[In<PictureGroup>, After<RenderTileSystem>]
public sealed class RenderWallSystem : TileSystem
{
    [Gate] readonly Query requests = new Query().All<AddRenderWallSignComponent>();

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    protected override void Update(TileGrid grid)
    {
        foreach (var entity in requests)
        {
            Commands.Remove<AddRenderWallSignComponent>(entity);
            Commands.Add(entity, new RenderWallSignComponent(CreatePicture(grid[entity])));
        }
    }

    Entity CreatePicture(Cell cell)
    {
        if (!cell.HasWall || !cell.Data.Transparent || CellLooks.OfWall(cell.WallType, cell.WallState) is not { } look)
            return Entity.None;
        var picture = look.CreateEntity(Commands, cell, GameLayers.WALL_LAYER);
        Commands.Add(picture, RenderWallMatUpdateComponent.Of(cell));
        return picture;
    }
}
