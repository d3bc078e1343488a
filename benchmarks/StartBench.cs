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

    /// <summary>One step that fails unless the title has taken the click.</summary>
    const string ClickOnTheTitle = "wait 1 frames\nclick PanelLogin/[CLK]mark\nexpect shown PanelLogin/[CLK]mark/mark == yes\n";

    public override void Run(Report report)
    {
        using var app = new ScratchApp();
        string data = app.Data.CreateSubdirectory("child").FullName, scenario = Path.Combine(app.Data.FullName, "click.txt");
        File.WriteAllText(scenario, ClickOnTheTitle);

        var budget = new Budget(Seconds: 2, Ratio: 2);
        var bare = report.Reference("one frame without a window", TimeProgram("--data", data, "--headless", "--frames", "1"));
        report.Add("two frames of the title in a window", TimeProgram("--data", data, "--frames", "2"), bare, budget);
        report.Add("a scenario that clicks on it", TimeProgram("--data", data, "--scenario", scenario), bare, budget);
        MeasureVisits(report);
    }

    static Timing TimeProgram(params string[] options) =>
        Timing.Median([.. Enumerable.Range(0, Rounds).Select(_ => Timing.Once(() =>
    {
        using var program = Process.Start(new ProcessStartInfo("dotnet", [typeof(Launcher).Assembly.Location, .. options]))!;
        program.WaitForExit();
        if (program.ExitCode != 0) throw new InvalidOperationException($"The program ended with {program.ExitCode}.");
    }))]);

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
