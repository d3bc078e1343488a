namespace Thornveil.Scenarios;

/// <summary>Something a scenario can say. Its name is the lower-case words that its usage begins with.</summary>
public abstract class Phrase(string usage, string help)
{
    public string Usage => usage;
    public string Help => help;
    public string[] Name { get; } = [.. usage.Split(' ').TakeWhile(word => word.All(c => char.IsLower(c) || c is '-' or '.'))];
}

/// <summary>One kind of line. A class that derives from this is found automatically.</summary>
public abstract class Step(string usage, string help) : Phrase(usage, help)
{
    /// <param name="words">What comes after the step's name.</param>
    public abstract void Play(Words words, ScenarioPlayer player);
}

/// <summary>A value of the running game that "expect" and "wait until" can ask for.</summary>
public sealed class Reading(string usage, string help, Func<Words, object?> read) : Phrase(usage, help)
{
    public object? Read(Words words) => read(words);
}

/// <summary>The readings of one subject. A class that implements this is found automatically.</summary>
public interface IReadings
{
    IEnumerable<Reading> All { get; }
}

/// <summary>The game is not as the line expects, or the line is written wrongly.</summary>
public sealed class StepFailure(string reason) : Exception(reason);
