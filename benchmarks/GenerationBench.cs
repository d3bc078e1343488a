using System.Diagnostics;
using Engine.Hosting;
using Engine.Time;
using Thornveil;
using Thornveil.Launch;
using Thornveil.WorldGeneration;

namespace Benchmarks;

/// <summary>
/// A new world, entered in real time and without a window. Run this group alone to meet it as a player does, with nothing
/// compiled yet. The passes run on one thread, so a world made at once takes as long as on one core.
/// </summary>
sealed class GenerationBench() : BenchGroup("generation")
{
    const int Cells = 2560 * 512;
    const uint Seed = 2;

    public override void Run(Report report)
    {
        var watch = Stopwatch.StartNew();
        var precompiling = Launcher.Precompile();
        using var app = new ScratchApp(seed: null);
        Startup.Launch();
        QuickStart.NewWorld("bench", Seed);

        var limiter = new FrameLimiter();
        var building = FramesUntil(() => TileManager.Instance.IsGridReady, limiter);
        var generating = FramesUntil(() => WorldCtrl.Instance.IsWorldReady, limiter);
        List<Timing> entering = [generating[^1], .. FramesUntil(() => QuickStart.IsPlaying, limiter)];
        generating.RemoveAt(generating.Count - 1);
        var untilPlaying = new Timing(watch.Elapsed.TotalSeconds);
        precompiling.Wait();

        var values = new float[Cells];
        var draws = report.Reference("drawing one random value for each cell", Timing.Of(() =>
        {
            var random = new XorShift32(1);
            foreach (ref float value in values.AsSpan()) value = random.NextFloat();
        }));

        AddLongest("up to the empty grid", building);
        AddLongest("that generate", generating, Budget.Milliseconds(33));
        AddLongest("from the announcement to play", entering);
        report.Add("the generating frames together",
            new(generating.Sum(frame => frame.Seconds), generating.Sum(frame => frame.Bytes)), draws, Budget.Milliseconds(3000));
        report.Add("from the game's start until the world is entered", untilPlaying, draws, Budget.Milliseconds(10_000));

        var atOnce =
            Timing.Of(() => new WorldGenerator(TileManager.Instance.Grid, Seed).Finish(), TileManager.Instance.BuildGrid);
        report.Add("a whole world of 2560 x 512 at once", atOnce, draws, Budget.Milliseconds(1000));

        void AddLongest(string which, List<Timing> frames, Budget budget = default) => report.Add(
            $"the longest of the frames {which} ({frames.Count})", frames.MaxBy(frame => frame.Seconds), draws, budget);
    }

    static List<Timing> FramesUntil(Func<bool> isOver, FrameLimiter limiter)
    {
        var frames = new List<Timing>();
        do
        {
            double seconds = limiter.NextFrame(App.FullFrameRate);
            frames.Add(Timing.Once(() => App.Step(seconds)));
        }
        while (!isOver());
        return frames;
    }
}
