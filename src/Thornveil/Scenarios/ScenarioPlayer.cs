using Engine.Hosting;
using Thornveil.Launch;

namespace Thornveil.Scenarios;

/// <summary>
/// Plays a text file against the real program, one step a line; "#" begins a comment. Time moves in fixed frames and
/// chance starts from a fixed seed, so a scenario goes the same way every time. A logged error fails it.
/// </summary>
public sealed class ScenarioPlayer(CommandLine line)
{
    /// <summary>Errors logged and not yet expected by a step.</summary>
    readonly List<string> errors = [];

    /// <summary>The options that the program was started with.</summary>
    public CommandLine Line { get; private set; } = line;

    /// <summary>False after it has printed the line that failed.</summary>
    public bool Play(string file)
    {
        if (!File.Exists(file)) throw new StartException($"There is no scenario {file}.");

        // Without a folder of its own a scenario would play with somebody's real saves.
        var scratch = Line.Has(Option.Data) ? null : Directory.CreateTempSubdirectory("thornveil-");
        if (scratch is not null) Line = Line.With(Option.Data.Name, scratch.FullName);
        Log.Message += Note;
        try
        {
            return File.ReadLines(file).Index().All(entry => TryPlay(entry.Item, $"{file}({entry.Index + 1})"))
                && Attempt(App.Stop, $"{file}: the end");
        }
        finally
        {
            Log.Message -= Note;
            App.Stop();
            scratch?.Delete(recursive: true);
        }
    }

    public void Frames(int count)
    {
        for (int frame = 0; frame < count; frame++) App.Step();
    }

    /// <summary>Plays frames until the condition holds; false if it has not after that many.</summary>
    public bool FramesUntil(Func<bool> condition, int mostFrames)
    {
        for (int frame = 0; frame < mostFrames && !condition(); frame++) App.Step();
        return condition();
    }

    /// <summary>Lets errors pass that were logged during this step and hold the text; answers how many there were.</summary>
    public int Forgive(string text)
    {
        lock (errors) return errors.RemoveAll(error => error.Contains(text));
    }

    bool TryPlay(string text, string place)
    {
        var words = Words.Split(text);
        return words.AreUsedUp || Attempt(() => Take(words), $"{place}: {text.Trim()}");
    }

    internal void Take(Words words)
    {
        var step = Vocabulary.TakeStep(words);
        if (!App.IsRunning && step is not StartStep) Launcher.Start(Line);
        step.Play(words, this);
        if (!words.AreUsedUp) throw new StepFailure($"too many words; it is written \"{step.Usage}\"");
    }

    bool Attempt(Action action, string what)
    {
        try
        {
            action();
            lock (errors)
                if (errors is [var first, ..]) throw new StepFailure($"the game logged an error: {first}");
            return true;
        }
        catch (Exception e)
        {
            Console.Error.WriteLine($"{what}\n  failed: {(e is StepFailure or StartException ? e.Message : e)}");
            return false;
        }
    }

    void Note(LogMessage message)
    {
        if (message.Level != LogLevel.Error) return;
        lock (errors) errors.Add(message.Text);
    }
}
