namespace Engine.Audio;

/// <summary>One playback of a clip. Its settings may change while it sounds; it runs on whatever the time scale.</summary>
public sealed partial class Voice(SoundFile clip)
{
    public const float FullWithin = 5, SilentFrom = 25;

    /// <summary>How much the far ear loses of a sound at the edge of hearing.</summary>
    const float Sidedness = 0.7f;

    float volume = 1, fadeTarget = 1, fadePerFrame;
    bool stopsAfterFade;

    public SoundFile Clip => clip;
    public AudioGroup? Group { get; set; }
    public float Pitch { get; set => field = Math.Clamp(value, 0.01f, 4); } = 1;

    /// <summary>How often the clip is played; 0 or less is for ever.</summary>
    public int Plays { get; set; } = 1;

    /// <summary>Seconds of silence between two plays. With 0 the clip loops without a gap, exact to the sample.</summary>
    public float Interval { get; set; }

    /// <summary>Until the clip ends, or begins again.</summary>
    public float SecondsLeft => (clip.Frames - cursor) / (Pitch * SoundFile.SampleRate);

    /// <summary>Where in the world it sounds; null for a sound that is everywhere.</summary>
    public Vector2? Position { get; set; }

    public bool Paused
    {
        get;
        set
        {
            if (field == value) return;
            lock (Mixer.Gate)
            {
                field = value;
                BreakOff();
                heard = Vector2.Zero;
            }
        }
    }

    /// <summary>From <see cref="Play"/> until it ends or is stopped, pauses and intervals included.</summary>
    public bool IsActive { get; internal set; }

    public bool IsPlaying => IsActive && !Paused;

    /// <summary>Setting it ends a fade.</summary>
    public float Volume
    {
        get => volume;
        set => FadeTo(value, 0);
    }

    /// <summary>From the beginning.</summary>
    /// <param name="other">Takes the place of its clip. A voice that is used again keeps its decoder, which is large.</param>
    public void Play(SoundFile? other = null)
    {
        lock (Mixer.Gate)
        {
            clip = other ?? clip;
            if (decoder?.TrySwitchTo(clip) == false) decoder = null;
            behind = default;
            ahead = default;
            cursor = 0;
            fraction = 1;
            playsDone = 0;
            Paused = false;
            BreakOff();

            // A loop has no beginning: wherever it starts, its wave is under way, and is let in gently.
            heard = Plays > 0 ? null : Vector2.Zero;
            Mixer.Add(this);
        }
    }

    public void Stop()
    {
        lock (Mixer.Gate) Mixer.Remove(this);
    }

    public void FadeTo(float target, float seconds, bool thenStop = false)
    {
        lock (Mixer.Gate)
        {
            fadeTarget = Math.Max(0, target);
            stopsAfterFade = thenStop;
            if (seconds <= 0) volume = fadeTarget;
            else fadePerFrame = MathF.Abs(fadeTarget - volume) / (seconds * SoundFile.SampleRate);
        }
    }

    /// <summary>What the left and the right ear get of it.</summary>
    Vector2 Gain()
    {
        var gain = new Vector2(volume * (Group?.Gain ?? 1) * Mixer.Master.Gain);
        if (Position is not { } place) return gain;

        var away = place - Mixer.Listener;
        float side = Math.Clamp(away.X / SilentFrom, -1, 1) * Sidedness;
        var ears = new Vector2(1 - Math.Max(0, side), 1 + Math.Min(0, side));
        return gain * ears * Scalar.InverseLerp(SilentFrom, FullWithin, away.Length());
    }
}
