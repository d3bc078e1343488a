using System.Text.RegularExpressions;

namespace Thornveil.Scenarios;

/// <summary>The words of a line, taken from left to right. Double quotes keep blanks inside a word.</summary>
public sealed partial class Words
{
    readonly string[] words;
    int next;

    internal Words(string[] words) => this.words = words;

    public bool AreUsedUp => next == words.Length;

    public static Words Split(string line) => new(
        [.. Word().Matches(line).Select(match => match.Value).TakeWhile(word => word[0] != '#').Select(word => word.Trim('"'))]);

    public string Text() => AreUsedUp ? throw new StepFailure("a word is missing") : words[next++];

    public int Int() => Parsed<int>("a whole number");

    public float Float() => Parsed<float>("a number");

    public bool YesOrNo() => Choice<YesNo>() == YesNo.Yes;

    public T Choice<T>() where T : struct, Enum
    {
        string word = Text();
        if (Enum.TryParse(word, ignoreCase: true, out T choice)) return choice;
        throw new StepFailure($"\"{word}\" is not one of {string.Join(", ", Enum.GetNames<T>())}");
    }

    /// <summary>"30 frames" or "0.5 seconds", as frames.</summary>
    public int Duration()
    {
        float amount = Float();
        return Text() switch
        {
            "frame" or "frames" => (int)amount,
            "second" or "seconds" => Round.HalfToEven(amount / Engine.Time.Clock.FixedStep),
            var unit => throw new StepFailure($"time is counted in frames or seconds, not in \"{unit}\""),
        };
    }

    /// <summary>Takes these words only if they all come next.</summary>
    public bool TryTake(params ReadOnlySpan<string> expected)
    {
        if (!words.AsSpan(next).StartsWith(expected)) return false;
        next += expected.Length;
        return true;
    }

    /// <summary>Takes these words, which must come next.</summary>
    public Words After(params ReadOnlySpan<string> expected) =>
        TryTake(expected) ? this : throw new StepFailure($"\"{string.Join(' ', expected)}\" is missing");

    /// <summary>Takes the words before the first stop word, or all that are left.</summary>
    public Words TakeUntil(params string[] stops)
    {
        string[] taken = [.. words.Skip(next).TakeWhile(word => !stops.Contains(word))];
        next += taken.Length;
        return new(taken);
    }

    /// <summary>The words that are left, to be read once more without taking them here.</summary>
    public Words Copy() => new(words[next..]);

    public string[] Rest() => TakeUntil().words;

    T Parsed<T>(string what) where T : IParsable<T>
    {
        string word = Text();
        return T.TryParse(word, null, out var value) ? value : throw new StepFailure($"\"{word}\" is not {what}");
    }

    enum YesNo { No, Yes }

    [GeneratedRegex("\"[^\"]*\"|\\S+")]
    private static partial Regex Word();
}
