namespace Thornveil.Scenarios;

/// <summary>A reading, a comparison and a value: "frame >= 60". Numbers compare as numbers, all else as text.</summary>
sealed class Condition
{
    /// <summary>What is not a number has no order: "none" is neither above nor below 0.</summary>
    static readonly Dictionary<string, Func<int?, bool>> comparisons = new()
    {
        ["=="] = order => order == 0,
        ["!="] = order => order != 0,
        ["<"] = order => order < 0,
        ["<="] = order => order <= 0,
        [">"] = order => order > 0,
        [">="] = order => order >= 0,
    };

    readonly Reading reading;
    readonly Words arguments;
    readonly Func<int?, bool> accepts;
    readonly string expected;
    readonly float tolerance;

    public Condition(Words words)
    {
        reading = Vocabulary.TakeReading(words);
        arguments = words.TakeUntil([.. comparisons.Keys]);
        accepts = comparisons[words.Text()];
        expected = words.Text();
        tolerance = words.TryTake("+-") ? words.Float() : 0;
    }

    public string Actual => Show(reading.Read(arguments.Copy()));

    public static string Show(object? value) => value switch
    {
        null => "none",
        bool isSo => isSo ? "yes" : "no",
        _ => $"{value}",
    };

    public bool Holds() => accepts(Compare(Actual));

    int? Compare(string actual)
    {
        if (double.TryParse(actual, out double a) && double.TryParse(expected, out double b) && !double.IsNaN(a))
            return Math.Abs(a - b) <= tolerance ? 0 : a.CompareTo(b);
        return actual.Equals(expected, StringComparison.OrdinalIgnoreCase) ? 0 : null;
    }
}
