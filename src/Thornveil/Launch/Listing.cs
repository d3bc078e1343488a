namespace Thornveil.Launch;

static class Listing
{
    /// <summary>Two columns: how a thing is written, and what it does.</summary>
    public static void Print(IEnumerable<(string Usage, string Help)> entries)
    {
        int width = entries.Max(entry => entry.Usage.Length);
        foreach (var (usage, help) in entries) Console.WriteLine($"  {usage.PadRight(width)}  {help}");
    }
}
