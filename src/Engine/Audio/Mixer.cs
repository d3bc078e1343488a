namespace Engine.Audio;

/// <summary>Where the mix goes. Without one, voices still play to their end, in silence.</summary>
public interface IAudioOutput : IDisposable
{
    /// <summary>Once a frame. False while nobody takes the mix.</summary>
    /// <param name="frames">As many sample frames as this frame has lasted.</param>
    bool Advance(int frames);
}

/// <summary>Adds up all voices to 48 kHz stereo.</summary>
public static class Mixer
{
    const int MaxVoices = 48;

    /// <summary>Above this level the sum is bent towards 1 instead of being cut off.</summary>
    const float Knee = 0.8f;

    /// <summary>What is left after each sample of a wave that was cut off: inaudible after 20 ms.</summary>
    const float Fading = 0.995f;

    const float Inaudible = 1e-4f;

    /// <summary>The device mixes on a thread of its own.</summary>
    internal static readonly Lock Gate = new();

    static readonly List<Voice> voices = [];
    static IAudioOutput? output;

    /// <summary>The last samples of all that was cut off while it sounded. A wave that just broke off would click.</summary>
    static Vector2 cutOff;

    public static AudioGroup Master { get; private set; } = new();

    /// <summary>Where the ears are in the world.</summary>
    public static Vector2 Listener { get; set; }

    /// <summary>Sends the mix there from now on, and closes the output it had.</summary>
    public static void PlayThrough(IAudioOutput? next)
    {
        output?.Dispose();
        output = next;
    }

    /// <summary>Fills the block with what is heard next.</summary>
    internal static void Mix(Span<Vector2> block)
    {
        block.Clear();
        if (block.IsEmpty) return;
        lock (Gate)
        {
            FadeWhatWasCutOff(block);
            for (int i = voices.Count - 1; i >= 0; i--)
                if (!TryMix(voices[i], block)) Remove(voices[i]);
        }
        foreach (ref var frame in block) frame = new(Soften(frame.X), Soften(frame.Y));
    }

    internal static void Update(float seconds)
    {
        int frames = Round.HalfToEven(seconds * SoundFile.SampleRate);
        if (output?.Advance(frames) == true) return;
        lock (Gate)
        {
            for (int i = voices.Count - 1; i >= 0; i--)
                if (!voices[i].Skip(frames)) Remove(voices[i]);
        }
    }

    internal static void Reset()
    {
        PlayThrough(null);
        lock (Gate)
            while (voices is [.., var last]) Remove(last);
        Master = new();
        Listener = Vector2.Zero;
        cutOff = Vector2.Zero;
    }

    internal static void Add(Voice voice)
    {
        if (voice.IsActive) return;
        if (voices.Count >= MaxVoices && voices.Find(playing => playing.Plays > 0) is { } oldest) Remove(oldest);
        voices.Add(voice);
        voice.IsActive = true;
    }

    internal static void Remove(Voice voice)
    {
        voices.Remove(voice);
        voice.IsActive = false;
        voice.BreakOff();
    }

    /// <summary>A voice falls silent: its wave dies away from where it stood.</summary>
    internal static void CutOff(Vector2 lastSample) => cutOff += lastSample;

    static void FadeWhatWasCutOff(Span<Vector2> block)
    {
        if (cutOff == Vector2.Zero) return;
        foreach (ref var frame in block) frame += cutOff *= Fading;
        if (cutOff.LengthSquared() < Inaudible * Inaudible) cutOff = Vector2.Zero;
    }

    static bool TryMix(Voice voice, Span<Vector2> block)
    {
        try
        {
            return voice.MixInto(block);
        }
        catch (Concentus.OpusException e)
        {
            Log.WarningOnce($"[Mixer] A clip is damaged and was cut short: {e.Message}");
            return false;
        }
    }

    static float Soften(float sample)
    {
        float height = MathF.Abs(sample);
        if (height <= Knee) return sample;
        return MathF.CopySign(Knee + (1 - Knee) * MathF.Tanh((height - Knee) / (1 - Knee)), sample);
    }
}
