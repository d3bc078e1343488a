using Engine.Entities;
using Engine.Hosting;

namespace Thornveil.Tests;

/// <summary>
/// The whole game without a window, started as the program starts it, with a small world size. It stands at the title.
/// Derive a test class from it, or make one: <c>using var game = new GameFixture();</c>. Every test sees its static members.
/// </summary>
public class GameFixture : RunningApp
{
    public GameFixture(short height = 64, short width = 64)
    {
        try
        {
            Launch(new WorldSize(height, width));
        }
        catch
        {
            base.Dispose();
            throw;
        }
    }

    public World World => World.Default!;
    public EntityManager Entities => World.Entities;

    public static TileManager Tiles => TileManager.Instance;
    public static TileGrid Grid => Tiles.Grid;
    public static UnitManager Units => UnitManager.Instance;
    public static ItemProxy Bag => ItemProxy.Instance;
    public static ViewCore Views => Facade.Instance.ViewCore;
    public static string? LastTip => Views.GetView<PanelTips>()?.Args.Content;

    /// <summary>None until he is born.</summary>
    public static Entity Player => Units.GetLocalPlayer();

    /// <summary>
    /// Takes the title away, builds a grid of nothing but air and lets the rules run, all but the heat: a world this low lies
    /// in hell.
    /// </summary>
    public void EnterEmptyWorld()
    {
        Views.DestroyPassingViews();
        Tiles.BuildGrid();
        Entities.AddToAll<ThornveilTileComponent.TileInitedComponent>(Grid.Range);
        World.GetSystem<SimulationGroup>().Enabled = true;
        World.GetSystem<ThornveilBuffSystem.TemperatureSystem>().Enabled = false;
    }

    /// <summary>Without wildlife: a test meets only the creatures that it makes.</summary>
    protected void Launch(WorldSize size)
    {
        Startup.Launch(size);
        World.GetSystem<ThornveilCreatureSystem.NatureCreateAnalysisSystem>().Enabled = false;
    }

    /// <summary>Fails when it has not happened after this many frames.</summary>
    public static void FramesUntil(Func<bool> happened, int maxFrames = 600)
    {
        for (int frame = 0; frame < maxFrames && !happened(); frame++) App.Step();
        Assert.True(happened(), $"It has not happened in {maxFrames} frames.");
    }
}
