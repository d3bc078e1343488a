using static Thornveil.BiomeManager;

namespace ThornveilAudioSystem;

/// <summary>What a land sounds like: endless sounds of the audio table, each with its loudness around the clock.</summary>
sealed record EnvScape(params (int AudioId, Func<float, float> Envelope)[] Layers)
{
    static readonly EnvScape Coast = new([(46, _ => 1)]);
    static readonly EnvScape Jungle = new((47, Dawn), (48, Day), (49, Night));
    static readonly EnvScape Savanna = new((50, Dawn), (51, Day), (52, Night));

    public static EnvScape Of(BiomeType biome) => biome switch
    {
        BiomeType.Coast => Coast,
        BiomeType.Jungle => Jungle,
        _ => Savanna,
    };

    static float Dawn(float hour) => Swell(hour, rises: (4.5f, 5.4f), falls: (6.6f, 8));

    static float Day(float hour) => Swell(hour, rises: (6.2f, 8), falls: (17, 19.5f));

    static float Night(float hour) => 1 - Swell(hour, rises: (4, 6.2f), falls: (18.5f, 20));

    static float Swell(float hour, (float From, float To) rises, (float From, float To) falls) =>
        Scalar.InverseLerp(rises.From, rises.To, hour) - Scalar.InverseLerp(falls.From, falls.To, hour);
}

/// <summary>One playing of a scape. A layer starts when it first becomes audible, and then runs on at whatever volume.</summary>
sealed class EnvScapeBank(EnvScape scape)
{
    const float Audible = 0.001f;

    readonly int[] instanceIds = new int[scape.Layers.Length];

    public EnvScape Scape => scape;

    public void SetVolume(float volume, float hour)
    {
        var audio = AudioManager.Instance;
        for (int k = 0; k < instanceIds.Length; k++)
        {
            float layerVolume = volume * scape.Layers[k].Envelope(hour);
            if (layerVolume > Audible && audio.GetSoundVO(instanceIds[k]) is null)
                instanceIds[k] = Start(scape.Layers[k].AudioId);
            audio.SetSoundVolumeDirect(instanceIds[k], layerVolume * SoundFacade.Instance.SoundVolume);
        }
    }

    public void Stop()
    {
        foreach (int instanceId in instanceIds) AudioManager.Instance.Stop(instanceId);
    }

    static int Start(int audioId) =>
        ConfigSafe.TryPickClip(audioId, out var sound, out string path)
            ? AudioManager.Instance.Play2DSound(
                path, MixerGroup.Env, loops: 0, sound.LoopInterval, fadeTime: 0, sound.Overlap, sound.VolumeFactor, sound.Pitch)
            : 0;
}
