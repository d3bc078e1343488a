using Engine.Entities;
using Engine.Hosting;
using Thornveil;
using Thornveil.WorldGeneration;
using ThornveilWorldSystem;

namespace Benchmarks;

/// <summary>The passes run on one thread, so these figures are about those of one core however many there are.</summary>
sealed class GenerationBench() : BenchGroup("generation")
{
    const int Cells = 2560 * 512;
    const uint Seed = 2;

    public override void Run(Report report)
    {
        using var app = new ScratchApp(seed: null);
        Main.Launch();
        Measure(report);
    }

    static void Measure(Report report)
    {
        var values = new float[Cells];
        var draws = report.Reference("drawing one random value for each cell", Timing.Of(() =>
        {
            var random = new XorShift32(1);
            foreach (ref float value in values.AsSpan()) value = random.NextFloat();
        }));

        // First, while nothing has been compiled yet: that is how a player meets it.
        var frames = FramesOfOneWorld();
        report.Add("the longest frame behind the loading view", frames.MaxBy(frame => frame.Seconds), draws,
            Budget.Milliseconds(33));
        report.Add($"all its {frames.Count} frames", frames[0] with { Seconds = frames.Sum(frame => frame.Seconds) }, draws,
            Budget.Milliseconds(3000));

        var atOnce =
            Timing.Of(() => new WorldGenerator(TileManager.Instance.Grid, Seed).Finish(), TileManager.Instance.BuildGrid);
        report.Add("a whole world of 2560 x 512 at once", atOnce, draws, Budget.Milliseconds(1000));
    }

    static List<Timing> FramesOfOneWorld()
    {
        var system = World.Default!.GetSystem<WorldGenerateTileSystem>();
        var progress = 0f;
        system.onProgressChange += share => progress = share;
        World.Default.GetSystem<TileInitializationSystemGroup>().Enabled = true;
        WorldCtrl.Instance.WorldInfo = new() { seed = Seed };
        TileManager.Instance.BuildGrid();
        App.Step();

        List<Timing> frames = [Timing.Once(system.GenWorld)];
        while (progress < 1) frames.Add(Timing.Once(() => App.Step()));

        // The frame that announces the world belongs to those who listen.
        return frames[..^1];
    }
}
