namespace Thornveil;

public enum MixerGroup : byte { Undefine, SoundFX, Music, UI, Env, OverlayMusic }

/// <summary>A sound, and how it is played.</summary>
public sealed record AudioData : ITableRecord<AudioData>
{
    const string InterfaceFolder = "UI/";

    public int Id { get; init; }
    public SoundList AudioUrl { get; init; }
    public MixerGroup MixerGroup { get; init; }
    public int Loops { get; init; }
    public float LoopInterval { get; init; }
    public float FadeTime { get; init; }
    public SoundOverlap Overlap { get; init; }
    public float VolumeFactor { get; init; }
    public float VolumeVariant { get; init; }
    public float Pitch { get; init; }
    public float PitchVariant { get; init; }

    /// <summary>Picks one of the clips at random; false when there is none.</summary>
    public bool TryPickAudioResourcePath(out string path)
    {
        string clip = AudioUrl.Pick();
        path = clip == "" ? "" : ResourcePathOf(clip);
        return path != "";
    }

    /// <summary>The sounds of the interface lie in a folder of their own.</summary>
    public string ResourcePathOf(string clip) =>
        MixerGroup == MixerGroup.UI && !clip.StartsWith(InterfaceFolder, StringComparison.Ordinal)
            ? SoundList.Folder + InterfaceFolder + clip
            : SoundList.Folder + clip;

    public static AudioData Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        AudioUrl = SoundList.Parse(row["audioUrl"]),
        MixerGroup = row["mixerGroup"].Enum<MixerGroup>(),
        Loops = row["loops"].Int(),
        LoopInterval = row["loopInterval"].Float(),
        FadeTime = row["fadeTime"].Float(),
        Overlap = row["overlap"].Enum<SoundOverlap>(),
        VolumeFactor = row["volumeFactor"].Float(),
        VolumeVariant = row["volumeVariant"].Float(),
        Pitch = row["pitch"].Float(),
        PitchVariant = row["pitchVariant"].Float(),
    };
}
