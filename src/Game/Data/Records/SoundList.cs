namespace Thornveil;

/// <summary>The names of clips of which one is played at a time. An empty name among them is a chance of silence.</summary>
public readonly struct SoundList(string[] names)
{
    public const string Folder = "Thornveil/Audio/";

    readonly string[] clips = names, paths = Array.ConvertAll(names, clip => clip == "" ? "" : Folder + clip);

    public IReadOnlyList<string> Clips => clips ?? [];

    /// <summary>Of the same clips, as resources.</summary>
    public ReadOnlySpan<string> Paths => paths;

    public static SoundList Parse(TableCell cell) => new(cell.List(entry => entry.Text));

    /// <summary>Empty when there is nothing to play.</summary>
    public string Pick() => PickFrom(clips);

    public bool TryPickAudioResourcePath(out string path)
    {
        path = PickFrom(paths);
        return path != "";
    }

    public override string ToString() => string.Join('|', Clips);

    static string PickFrom(string[]? choices) => choices switch
    {
        null or [] => "",
        [var only] => only,
        _ => choices[Chance.Shared.NextInt(choices.Length)],
    };
}
