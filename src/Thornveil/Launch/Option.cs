using System.Reflection;

namespace Thornveil.Launch;

/// <summary>Something that can be said on the command line.</summary>
/// <param name="Usage">Its name, and a word for its value if it takes one.</param>
public sealed record Option(string Usage, string Help)
{
    public static readonly Option NewWorld = new("--new-world NAME", "generate a world and enter it");
    public static readonly Option Seed = new("--seed N", "the seed of the new world; the same seed gives the same land");
    public static readonly Option Kit = new("--kit", "a character made without the menus gets the starting kit");
    public static readonly Option SavedWorld = new("--world NAME", "enter a saved world");
    public static readonly Option Editor = new("--editor", "open the map editor, and offer it in the main menu");

    public static readonly Option Data = new("--data DIR", "keep saves and preferences in this folder");
    public static readonly Option Server = new("--server URL", "play together through this relay; it is remembered");
    public static readonly Option Headless = new("--headless", "run without a window");
    public static readonly Option Size = new("--size WxH", "open the window with this size");
    public static readonly Option Frames = new("--frames N", "end after this many frames");
    public static readonly Option RecordSound = new("--record-sound FILE", "write what would be heard to a WAV file");
    public static readonly Option DeveloperAids = new("--developer", "show the debug panels and buttons");

    public static readonly Option Scenario = new("--scenario FILE", "play a file of steps; the exit code says how it went");
    public static readonly Option Follow = new("--follow", "run as another copy in a scenario, which gives the steps");
    public static readonly Option Steps = new("--steps", "list the steps that a scenario can take");

    public static readonly Option ShowGallery = new("--gallery", "show widgets, figures, effects and skins, a page at a time");
    public static readonly Option Page = new("--page NAME", "only the pages of the gallery whose names begin with this");
    public static readonly Option Shots =
        new("--shots DIR", "save the pages of the gallery, or the shots of a scenario, as pictures");

    public static readonly Option PrintOrder = new("--print-order", "print the systems in the order they run");
    public static readonly Option Tables = new("--tables", "print how many records each content table has");
    public static readonly Option Record = new("--id N", "print the records with this id");
    public static readonly Option ShowHelp = new("--help", "print this list");

    public static IEnumerable<Option> All =>
        typeof(Option).GetFields(BindingFlags.Public | BindingFlags.Static).Select(member => (Option)member.GetValue(null)!);

    public string Name => Usage.Split(' ')[0];
    public bool TakesValue => Usage.Contains(' ');
}
