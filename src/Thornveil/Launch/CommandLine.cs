namespace Thornveil.Launch;

/// <summary>The options that the program was started with.</summary>
public sealed class CommandLine
{
    readonly Dictionary<Option, string> given;

    CommandLine(Dictionary<Option, string> given) => this.given = given;

    public static CommandLine Parse(params IEnumerable<string> words) => new CommandLine([]).With(words);

    /// <summary>This line with more words at its end; if an option is given twice, the later one counts.</summary>
    public CommandLine With(params IEnumerable<string> words)
    {
        var line = new CommandLine(new(given));
        var rest = new Queue<string>(words);
        while (rest.TryDequeue(out string? word))
        {
            var option = Option.All.FirstOrDefault(known => known.Name == word)
                ?? throw new StartException($"There is no option {word}; {Option.ShowHelp.Name} lists them.");
            if (option.TakesValue && rest.Count == 0) throw new StartException($"A value is missing: {option.Usage}");
            line.given[option] = option.TakesValue ? rest.Dequeue() : "";
        }
        return line;
    }

    public bool Has(Option option) => given.ContainsKey(option);

    public string? Text(Option option) => given.GetValueOrDefault(option);

    public int? Number(Option option) => Number<int>(option);

    public T? Number<T>(Option option) where T : struct, IBinaryInteger<T>, IMinMaxValue<T>
    {
        if (Text(option) is not { } text) return null;
        if (T.TryParse(text, provider: null, out var number)) return number;
        throw new StartException($"{option.Name} needs a whole number from {T.MinValue} to {T.MaxValue}, not \"{text}\".");
    }
}
