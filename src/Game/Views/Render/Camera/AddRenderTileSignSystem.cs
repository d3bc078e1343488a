namespace ThornveilRenderCameraSystem;

/// <summary>Asks for a picture of every cell in the window that has none. The tags are there at once.</summary>
[In<PictureGroup>, After<RenderCameraMoveSystem>]
public sealed class AddRenderTileSignSystem : CellWindowSystem
{
    protected override void Update(TileGrid grid, CellWindow window)
    {
        var tiles = Entities.Store<RenderTileSignComponent>();
        var walls = Entities.Store<RenderWallSignComponent>();
        window = window.Within(grid);
        for (int i = window.MinI; i < window.MaxI; i++)
            for (int j = window.MinJ; j < window.MaxJ; j++)
            {
                var cell = grid[i, j].Entity;
                if (!tiles.Has(cell)) Entities.Add<AddRenderTileSignComponent>(cell);
                if (!walls.Has(cell)) Entities.Add<AddRenderWallSignComponent>(cell);
            }
    }
}
