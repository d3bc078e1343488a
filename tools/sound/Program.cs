const string help = """
    sound [GROUP|NAME …] [--out DIR]    makes sounds into the game's content and checks them
    sound --picture FILE.png NAME …     shows sounds side by side: time, pitch, strength
    sound --list [GROUP|NAME …]         what exists, and who makes it
    sound --takes FILE                  names all takes in a table that names one of them
    Names may be beginnings: "sound step_sand" makes all steps on sand.
    """;

try
{
    var words = args.ToList();
    string folder = Take("--out") ?? Engine.Resources.ContentFolder.Root;

    if (words.Remove("--help")) Console.WriteLine(help);
    else if (Take("--takes") is { } table) Register.NameTakes(table);
    else if (Take("--picture") is { } picture) Spectrogram.Draw(Library.Choose(words), picture);
    else if (words.Remove("--list"))
        foreach (var take in Library.Choose(words))
            Console.WriteLine($"{take.Group,-10} {take.Clip.Standard.Name,-8} {take.Name,-28} {take.Maker}");
    else return Studio.Make(Library.Choose(words), folder) ? 0 : 1;
    return 0;

    string? Take(string option)
    {
        int at = words.IndexOf(option);
        if (at < 0) return null;
        if (at + 1 == words.Count) throw new UsageException($"{option} needs a value");
        string value = words[at + 1];
        words.RemoveRange(at, 2);
        return value;
    }
}
catch (Exception problem) when ((problem.InnerException ?? problem) is UsageException usage)
{
    Console.Error.WriteLine(usage.Message);
    return 2;
}
