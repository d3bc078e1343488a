namespace Engine.Animation;

/// <summary>One clip while it plays on a track. Do not keep it: once it has faded out, it serves another clip.</summary>
public sealed class PlayingClip
{
    public Clip Clip { get; private set; } = null!;
    public int Track { get; private set; }
    public bool Loops { get; private set; }
    public float Time { get; set; }

    /// <summary>Its weight in the pose, for the game to write.</summary>
    public float Alpha { get; set; } = 1;

    /// <summary>1 is as written; a walk is played faster to match the speed over the ground.</summary>
    public float Rate { get; set; } = 1;

    /// <summary>It has reached its end at least once.</summary>
    public bool IsComplete { get; internal set; }

    /// <summary>How far it has faded in, or what is left of it while it fades out.</summary>
    internal float Presence { get; set; }

    internal PlayingClip? Next { get; set; }

    internal PlayingClip Reset(Clip clip, int track, bool? loops)
    {
        Clip = clip;
        Track = track;
        Loops = loops ?? clip.LoopStart == 0;
        Time = 0;
        Alpha = 1;
        Rate = 1;
        IsComplete = false;
        Next = null;
        return this;
    }
}

/// <summary>
/// Keeps the time of up to four clips and reports their events. It knows no pose and no picture, so the simulation can
/// run one for a being that nobody sees; a <see cref="Figure"/> is this clock with a body.
/// </summary>
public sealed class ClipClock(Rig rig)
{
    public const int TrackCount = 4;

    readonly PlayingClip?[] playing = new PlayingClip?[TrackCount], leaving = new PlayingClip?[TrackCount];

    /// <summary>Used again and again. Two tracks that each blend one clip over another need no more than these.</summary>
    readonly List<PlayingClip> entries = [new(), new(), new(), new(), new()];

    /// <summary>The one whose listeners are being told; they may well start other clips on its track.</summary>
    PlayingClip? running;

    /// <summary>The time has passed an event of a clip, faded or not.</summary>
    public event Action<PlayingClip, ClipEvent>? EventPassed;

    /// <summary>A clip has reached its end; a loop says so every time round.</summary>
    public event Action<PlayingClip>? Completed;

    public PlayingClip? this[int track] => playing[track];

    public bool Has(string clip) => rig.Clips.ContainsKey(clip);

    /// <summary>
    /// Blends the clip over what the track plays. One that the rig lacks is not played, and the answer is null.
    /// </summary>
    /// <param name="loops">Unless given, the clip decides.</param>
    public PlayingClip? Play(int track, string clip, bool? loops = null)
    {
        if (!rig.Clips.TryGetValue(clip, out var found)) return null;
        if (loops != false && TakeUpAgain(track, found) is { } same) return same;
        var entry = FreeEntry().Reset(found, track, loops);
        Start(entry);
        return entry;
    }

    /// <summary>Plays the clip once everything ahead of it on the track is complete.</summary>
    public PlayingClip? Queue(int track, string clip, bool? loops = null)
    {
        var last = playing[track];
        while (last?.Next is not null) last = last.Next;
        if (last is null or { IsComplete: true, Loops: false }) return Play(track, clip, loops);
        return last.Next = rig.Clips.TryGetValue(clip, out var found) ? new PlayingClip().Reset(found, track, loops) : null;
    }

    /// <summary>Lets the track's clip fade out; it reports nothing more.</summary>
    public void Stop(int track)
    {
        if (playing[track] is not null)
        {
            leaving[track] = playing[track];
            playing[track] = null;
        }
    }

    /// <summary>Empties all tracks at once, without fading.</summary>
    public void Clear()
    {
        Array.Clear(playing);
        Array.Clear(leaving);
    }

    /// <summary>
    /// For a figure that comes into view: it has long been at this, so it is already in its pose. Only a single act, such as a
    /// blow, is seen from its start.
    /// </summary>
    public void SkipBeginnings()
    {
        Array.Clear(leaving);
        for (int track = 0; track < TrackCount; track++)
        {
            while (playing[track]?.Next is { } next) playing[track] = next;
            if (playing[track] is not { } entry) continue;
            entry.Presence = 1;
            if (entry.Clip.LoopStart is { } start) entry.Time = start;
            else if (track == 0) entry.Time = entry.Clip.Length;
        }
    }

    public void Advance(float seconds)
    {
        for (int track = 0; track < TrackCount; track++)
        {
            if (playing[track] is { } entry) Run(entry, seconds * entry.Rate);
            Blend(track, seconds);
        }
        running = null;
    }

    internal PlayingClip? Leaving(int track) => leaving[track];

    /// <summary>
    /// A loop that was left for a moment goes on where it was, and the clip in between fades out from as far as it had come.
    /// Begun anew, the loop would first jump to that clip's pose.
    /// </summary>
    PlayingClip? TakeUpAgain(int track, Clip clip)
    {
        if (playing[track] is not { } other || other.Clip == clip) return null;
        if (leaving[track] is not { Loops: true } entry || entry.Clip != clip) return null;
        (playing[track], leaving[track]) = (entry, other);
        (entry.Presence, entry.Rate, entry.Next) = (1 - other.Presence, 1, null);
        return entry;
    }

    PlayingClip FreeEntry()
    {
        foreach (var entry in entries)
            if (entry != running && entry != playing[entry.Track] && entry != leaving[entry.Track]) return entry;
        entries.Add(new());
        return entries[^1];
    }

    void Start(PlayingClip entry)
    {
        Stop(entry.Track);
        playing[entry.Track] = entry;
        bool isFirstPose = entry.Track == 0 && leaving[0] is null;
        entry.Presence = isFirstPose || entry.Clip.Fade <= 0 ? 1 : 0;
    }

    void Run(PlayingClip entry, float seconds)
    {
        running = entry;
        var clip = entry.Clip;
        bool repeats = entry.Loops || clip.LoopStart > 0;
        if (entry.IsComplete && !repeats) return;

        while (entry.Time + seconds >= clip.Length)
        {
            seconds -= clip.Length - entry.Time;
            PassTo(entry, clip.Length);
            if (playing[entry.Track] != entry) return;

            bool isNews = entry.Loops || !entry.IsComplete;
            entry.IsComplete = true;
            if (isNews) Completed?.Invoke(entry);
            if (playing[entry.Track] != entry) return;

            if (entry.Next is { } next)
            {
                Start(next);
                Run(next, seconds);
                return;
            }
            if (!repeats) return;
            entry.Time = clip.LoopStart ?? 0;
        }
        PassTo(entry, entry.Time + seconds);
    }

    void PassTo(PlayingClip entry, float time)
    {
        float from = entry.Time;
        entry.Time = time;
        foreach (var clipEvent in entry.Clip.Events)
            if (clipEvent.Time >= from && (clipEvent.Time < time || time == entry.Clip.Length))
                EventPassed?.Invoke(entry, clipEvent);
    }

    void Blend(int track, float seconds)
    {
        if (playing[track] is { } entry)
        {
            entry.Presence = Math.Min(1, entry.Presence + FadeStep(entry, seconds));
            if (entry.Presence == 1) leaving[track] = null;
        }
        else if (leaving[track] is { } old)
        {
            old.Presence -= FadeStep(old, seconds);
            if (old.Presence <= 0) leaving[track] = null;
        }
    }

    static float FadeStep(PlayingClip entry, float seconds) => entry.Clip.Fade > 0 ? seconds / entry.Clip.Fade : 1;
}
