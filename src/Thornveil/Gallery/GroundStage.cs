using Engine.Entities;
using Engine.Graphics;
using Engine.Hosting;
using ThornveilTileComponent;
using ThornveilWorldSystem;

namespace Thornveil.Gallery;

/// <summary>A small world in front of the main camera, with all the game's rules and nobody in it.</summary>
public sealed class GroundStage
{
    public GroundStage(int height, int width, float hour = 12)
    {
        var camera = Camera.Main!;
        camera.OrthographicSize = Startup.CameraSize;
        camera.Object.Add<PostEffectManager>();
        World = App.CreateDefaultWorld([.. World.SystemsOf(typeof(World).Assembly), .. World.SystemsOf(typeof(Main).Assembly)]);
        World.GetSystem<TileInitializationSystemGroup>().Enabled = false;
        World.GetSystem<WorldTimeSystem>().WorldTime = hour * WorldTimeSystem.SecondsAnHour;
        MainManager.Init();
        App.Quitting += () => MainManager.Instance?.Dispose();
        TileManager.Instance.Init(height, width);
        TileManager.Instance.BuildGrid();
        RenderManager.Instance.CameraPlace = new Vector2(width, height) / 2;
    }

    public World World { get; }
    public TileGrid Grid => TileManager.Instance.Grid;

    /// <summary>Writes a tile; a platform then looks for the piece that joins it to its neighbours.</summary>
    public static void Put(Cell root, int tileId) =>
        Footprint.For(root, tileId).Write().Mark<TileShapeInitingComponent>(root.Data.VariousShapes);

    /// <summary>Calls back for every character but a blank. The last row lies on <paramref name="firstI"/>.</summary>
    public void Paint(string[] rows, int firstI, int firstJ, Action<Cell, char> paint)
    {
        foreach (var (down, row) in rows.Index())
            foreach (var (across, sign) in row.Index())
                if (sign != ' ') paint(Grid[firstI + rows.Length - 1 - down, firstJ + across], sign);
    }
}
