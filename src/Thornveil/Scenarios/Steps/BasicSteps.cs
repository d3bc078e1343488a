using Engine.Entities;
using Engine.Hosting;
using Engine.Scene;
using Engine.Time;
using Thornveil.Launch;

namespace Thornveil.Scenarios;

sealed class StartStep() : Step("start [OPTIONS]", "start the program with these options, quitting it first if it is running")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        App.Stop();
        Launcher.Start(player.Line.With(words.Rest()));
    }
}

sealed class WaitStep() : Step("wait N frames|seconds", "let the game run")
{
    public override void Play(Words words, ScenarioPlayer player) => player.Frames(words.Duration());
}

sealed class WaitUntilStep()
    : Step("wait until READING OP VALUE [within N seconds]", "let the game run until it is so, 10 s at most")
{
    const int UsualPatience = 600;

    public override void Play(Words words, ScenarioPlayer player)
    {
        var condition = new Condition(words);
        int patience = words.TryTake("within") ? words.Duration() : UsualPatience;
        if (!player.FramesUntil(condition.Holds, patience)) throw new StepFailure($"it is still {condition.Actual}");
    }
}

sealed class ExpectStep() : Step("expect READING OP VALUE [+- N]", "fail unless it is so; OP is one of == != < <= > >=")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var condition = new Condition(words);
        if (!condition.Holds()) throw new StepFailure($"it is {condition.Actual}");
    }
}

sealed class ExpectErrorStep() : Step("expect error TEXT from STEP", "take the step, which must log an error that holds the text")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        string text = words.Text();
        player.PlayStep(words.After("from"));
        if (player.Forgive(text) == 0) throw new StepFailure("no such error was logged");
    }
}

sealed class PrintStep() : Step("print READING", "write its value to the console")
{
    public override void Play(Words words, ScenarioPlayer player) =>
        Console.WriteLine($"{string.Join(' ', words.Copy().Rest())}: {Vocabulary.TakeReading(words).Read(words)}");
}

sealed class RepeatStep() : Step("repeat N STEP [; STEP ...]", "take the steps that many times")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        int rounds = words.Int();
        var body = words.TakeUntil();
        for (int round = 0; round < rounds; round++) player.PlaySteps(body);
    }
}

sealed class EngineReadings : IReadings
{
    public IEnumerable<Reading> All =>
    [
        new("frame", "frames since the start", _ => Clock.Frame),
        new("real-time", "seconds since the start", _ => Clock.Real),
        new("time-scale", "0 while the game is paused", _ => Clock.Scale),
        new("entities", "how many live, without the cells",
            _ => World.Default!.Entities.Count - World.Default.Entities.Range.Count),
        new("memory", "megabytes that objects hold after a full collection", _ => GC.GetTotalMemory(true) / 1e6),
        new("scene-objects", "how many there are, inactive ones included", _ => SceneTree.Roots.Sum(root => root.Walk().Count())),
    ];
}
