const string help = """
    paint [GROUP|NAME …] [--out DIR]               draws pictures into the content folder, or another
    paint --sheet [GROUP|NAME …] FILE.png [--zoom N]   a contact sheet at game scale, by day and by night
    paint --list [GROUP|NAME …]                    what exists
    Groups: ground plants furniture items beings sky interface effects
    """;

try
{
    var words = args.ToList();
    string content = Take("--content") ?? "content";
    string folder = Take("--out") ?? content;
    float zoom = float.Parse(Take("--zoom") ?? "1");

    if (words.Remove("--help")) Console.WriteLine(help);
    else if (words.Remove("--list"))
        foreach (var (group, picture, isPreview, painter) in Gallery.Choose(words))
            Console.WriteLine($"{group,-10} {picture.Width,4} × {picture.Height,-4} "
                + $"{(isPreview ? "(sheet only) " : "")}{picture.Path}  {painter}");
    else if (words.Remove("--sheet"))
    {
        if (words.Find(word => word.EndsWith(".png")) is not { } file)
            throw new UsageException("--sheet needs a file: paint --sheet items out.png");
        words.Remove(file);
        ContactSheet.Draw(Gallery.Choose(words), file, zoom);
    }
    else PictureWriter.Draw(Gallery.Choose(words), folder);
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
