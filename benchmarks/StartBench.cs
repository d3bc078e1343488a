using System.Diagnostics;
using Engine.Hosting;
using Thornveil;
using Thornveil.Launch;
using Vesk.Framework;

namespace Benchmarks;

/// <summary>The real program from its start to its end, and what visits to a world leave on the heap.</summary>
sealed class StartBench() : BenchGroup("start")
{
    const int Rounds = 5, Visits = 10, SettledAfter = 2, FramesToSettle = 120;
    const string WorldName = "bench";

    /// <summary>It prints its line only after the title has taken the click and drawn the tick.</summary>
    const string ClickOnTheTitle = """
        wait 1 frames
        click PanelLogin/[CLK]mark
        expect shown PanelLogin/[CLK]mark/mark == yes
        print frame
        """;

    public override void Run(Report report)
    {
        using var app = new ScratchApp();
        string data = app.Data.CreateSubdirectory("child").FullName, scenario = Path.Combine(app.Data.FullName, "click.txt");
        File.WriteAllText(scenario, ClickOnTheTitle);

        var budget = new Budget(Seconds: 2, Ratio: 2);

        // In turns, so that a machine whose load changes treats all three alike.
        var rounds = Enumerable.Range(0, Rounds).Select(_ => (
            Bare: TimeProgram("--data", data, "--headless", "--frames", "1").ToExit,
            Click: TimeProgram("--data", data, "--scenario", scenario).ToPrint,
            Whole: TimeProgram("--data", data, "--frames", "2").ToExit)).ToList();

        var bare = report.Reference("one frame without a window", Timing.Median(rounds.ConvertAll(round => round.Bare)));
        report.Add("until the title has taken a click", Timing.Median(rounds.ConvertAll(round => round.Click)), bare, budget);
        report.Add("two frames of the title, and the exit", Timing.Median(rounds.ConvertAll(round => round.Whole)), bare, budget);
        MeasureVisits(report);
    }

    static (Timing ToPrint, Timing ToExit) TimeProgram(params string[] options)
    {
        var start = new ProcessStartInfo("dotnet", [typeof(Launcher).Assembly.Location, .. options]);
        start.RedirectStandardOutput = true;

        var watch = Stopwatch.StartNew();
        using var program = Process.Start(start)!;
        var toPrint = new Timing(double.PositiveInfinity);
        while (program.StandardOutput.ReadLine() is { } said)
            if (said.StartsWith("frame:")) toPrint = new(watch.Elapsed.TotalSeconds);
        program.WaitForExit();
        if (program.ExitCode != 0) throw new InvalidOperationException($"The program ended with {program.ExitCode}.");
        return (toPrint, new Timing(watch.Elapsed.TotalSeconds));
    }

    /// <summary>The bytes of these rows are what stays on the heap, not what was allocated.</summary>
    static void MeasureVisits(Report report)
    {
        Startup.Launch();
        var visits = Enumerable.Range(0, Visits)
            .Select(visit => Timing.Once(() => Visit(isFirst: visit == 0)) with { Bytes = GC.GetTotalMemory(true) }).ToList();
        var settled = report.Reference("the second visit to a world, and the heap after it", visits[SettledAfter - 1]);
        report.Add("the tenth, and the heap after it", visits[^1], settled);
    }

    static void Visit(bool isFirst)
    {
        if (isFirst) QuickStart.NewWorld(WorldName, seed: 7);
        else QuickStart.EnterWorld(WorldName);
        while (!QuickStart.IsPlaying) App.Step();

        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.SAVE_WORLD);
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.DESTROY_WORLD);
        for (int frame = 0; frame < FramesToSettle; frame++) App.Step();
    }
}
