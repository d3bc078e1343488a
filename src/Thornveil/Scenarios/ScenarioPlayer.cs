using Engine.Hosting;
using Engine.Time;
using Thornveil.Launch;

namespace Thornveil.Scenarios;

/// <summary>
/// Plays a text file against the real program, one step per line; "#" begins a comment. Time moves in fixed frames and
/// chance starts from a fixed seed, so a scenario goes the same way every time. A logged error fails it.
/// </summary>
public sealed class ScenarioPlayer(CommandLine line)
{
    /// <summary>Errors logged and not yet expected by a step.</summary>
    readonly List<string> errors = [];

    /// <summary>The options that the program was started with.</summary>
    public CommandLine Line { get; private set; } = line;

    public bool UsesKit => Line.Has(Option.Kit);

    /// <summary>Where a further copy of the game waits for the others.</summary>
    internal Action? BeforeFrame { get; init; }

    /// <summary>There is one for the whole scenario, so that his random numbers and coverage go on from step to step.</summary>
    internal Monkey Monkey => field ??= new(this);

    /// <summary>False after it has printed the line that failed.</summary>
    public bool Play(string file)
    {
        if (!File.Exists(file)) throw new StartException($"There is no scenario {file}.");

        // Should the desktop end the process halfway, that is no success.
        Environment.ExitCode = Launcher.Failure;
        return Supervise(() => TryPlayLines(file) && Attempt(App.Stop, $"{file}: the end"));
    }

    /// <summary>Steps play their frames through this alone, so that further copies of the game keep up.</summary>
    public void Frame(double seconds = Clock.FixedStep)
    {
        BeforeFrame?.Invoke();
        Company.Current?.BeginFrame();
        App.Step(seconds);
        Company.Current?.EndFrame();
    }

    public void Frames(int count)
    {
        for (int frame = 0; frame < count; frame++) Frame();
    }

    /// <summary>Plays frames until the condition holds; false if it has not after that many.</summary>
    public bool FramesUntil(Func<bool> condition, int maxFrames)
    {
        for (int frame = 0; frame < maxFrames && !condition(); frame++) Frame();
        return condition();
    }

    /// <summary>Lets errors pass that were logged during this step and contain the text; returns how many there were.</summary>
    public int Forgive(string text)
    {
        lock (errors) return errors.RemoveAll(error => error.Contains(text));
    }

    public void UseKit() => Line = Line.With(Option.Kit.Name);

    bool TryPlayLines(string file)
    {
        foreach (var (index, line) in File.ReadLines(file).Index())
            if (!TryPlay(line, $"{file}({index + 1})")) return false;
        return true;
    }

    bool TryPlay(string text, string place)
    {
        var words = Words.Split(text);
        return words.AreUsedUp || Attempt(() => PlayStep(words), $"{place}: {text.Trim()}");
    }

    internal void PlayStep(Words words)
    {
        var step = Vocabulary.TakeStep(words);
        if (!App.IsRunning && step is not (StartStep or UseKitStep)) Launcher.Start(Line);
        step.Play(words, this);
        if (!words.AreUsedUp) throw new StepFailure($"too many words; it is written \"{step.Usage}\"");
    }

    /// <summary>Steps with ";" between them; the words are not used up.</summary>
    internal void PlaySteps(Words words)
    {
        for (var steps = words.Copy(); !steps.AreUsedUp; steps.TryTake(";")) PlayStep(steps.TakeUntil(";"));
    }

    /// <summary>A long step need not play on to its end.</summary>
    internal void FailAtLoggedError()
    {
        lock (errors)
            if (errors is [var first, ..]) throw new StepFailure($"the game logged an error: {first}");
    }

    /// <summary>Watches the log while steps are played, and afterwards cleans up all that they have started.</summary>
    internal bool Supervise(Func<bool> playSteps)
    {
        // Without a folder of its own a scenario would play with somebody's real saves.
        var scratch = Line.Has(Option.Data) ? null : Directory.CreateTempSubdirectory("thornveil-");
        if (scratch is not null) Line = Line.With(Option.Data.Name, scratch.FullName);
        Log.Message += Note;
        try
        {
            return playSteps();
        }
        finally
        {
            Log.Message -= Note;
            App.Stop();
            Company.Current?.Dispose();
            scratch?.Delete(recursive: true);
        }
    }

    /// <summary>Null when it went well.</summary>
    internal string? FailureOf(Action action)
    {
        try
        {
            action();
            FailAtLoggedError();
            return null;
        }
        catch (Exception e)
        {
            return e is StepFailure or StartException ? e.Message : e.ToString();
        }
    }

    bool Attempt(Action action, string what)
    {
        string? failure = FailureOf(action);
        if (failure is not null) Console.Error.WriteLine($"{what}\n  failed: {failure}");
        return failure is null;
    }

    void Note(LogMessage message)
    {
        if (message.Level != LogLevel.Error) return;
        lock (errors) errors.Add(message.Text);
    }
}
