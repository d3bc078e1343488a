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

/// <summary>One playing of a scape.</summary>
sealed class EnvScapeBank(EnvScape scape)
{
    readonly EndlessSound[] layers = [.. scape.Layers.Select(layer => new EndlessSound(layer.AudioId))];

    public EnvScape Scape => scape;

    public void SetVolume(float volume, float hour)
    {
        for (int k = 0; k < layers.Length; k++) layers[k].SetVolume(volume * scape.Layers[k].Envelope(hour));
    }

    public void Stop()
    {
        foreach (var layer in layers) layer.Stop();
    }
}
