namespace Thornveil;

/// <summary>The names of clips of which one is played at a time. An empty name among them is a chance of silence.</summary>
public readonly struct SoundList(string[] clips)
{
    public const string Folder = "Thornveil/Audio/";

    public IReadOnlyList<string> Clips => clips ?? [];

    public static SoundList Parse(TableCell cell) => new(cell.List(entry => entry.Text));

    /// <summary>Empty when there is nothing to play.</summary>
    public string Pick() => Clips switch
    {
        [] => "",
        [var only] => only,
        _ => Clips[Chance.Shared.NextInt(Clips.Count)],
    };

    public bool TryPickAudioResourcePath(out string path)
    {
        string clip = Pick();
        path = clip == "" ? "" : Folder + clip;
        return path != "";
    }

    public override string ToString() => string.Join('|', Clips);
}
