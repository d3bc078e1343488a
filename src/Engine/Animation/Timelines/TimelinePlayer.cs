using Engine.Scene;
using Engine.Time;

namespace Engine.Animation;

/// <summary>
/// Plays one timeline at a time on the nodes below its object. When it ends or is stopped, the nodes stay as they are.
/// </summary>
public sealed class TimelinePlayer : Behaviour
{
    readonly List<(NodeKeys Keys, SceneObject Node)> nodes = [];
    CustomClip[] clips = [];

    /// <summary>The timeline that the nodes and clips were made for.</summary>
    Timeline? bound;

    /// <summary>The timeline has passed one of its events.</summary>
    public event Action<string>? Called;

    public Timeline? Asset { get; set; }

    /// <summary>Where paths with a slash in front begin; its own object unless set.</summary>
    public SceneObject? Root { get; set; }

    /// <summary>Views go on while the game is paused; what happens in the world should not.</summary>
    public bool Unscaled { get; set; } = true;

    public bool IsPlaying { get; private set; }
    public float Time { get; private set; }

    /// <summary>From the start; the first frame is shown inside this call.</summary>
    public void Play(Timeline? timeline = null)
    {
        Asset = timeline ?? Asset;
        if (Asset is null) return;

        nodes.Clear();
        foreach (var keys in Asset.Nodes)
        {
            var (start, path) = Locate(keys.Path);
            if (start.Find(path == "." ? "" : path) is { } node) nodes.Add((keys, node));
            else Log.WarningOnce($"[TimelinePlayer] {Asset.Name} finds no \"{keys.Path}\" from {Object.Path}.");
        }
        clips = [.. Asset.Clips.Select(clip => CustomClip.Create(clip, this))];
        bound = Asset;
        Begin(Asset);
    }

    /// <summary>From the beginning, on the nodes that it found last time. Cheaper, where the tree does not change.</summary>
    public void Replay()
    {
        if (Asset is not null && Asset == bound) Begin(Asset);
        else Play();
    }

    public void Stop() => IsPlaying = false;

    internal (SceneObject Start, string Path) Locate(string path) =>
        path.StartsWith('/') ? (Root ?? Object, path[1..]) : (Object, path);

    void Begin(Timeline timeline)
    {
        foreach (var clip in clips) clip.OnStart(timeline.Length);
        IsPlaying = true;
        Show(timeline, float.NegativeInfinity, 0);
    }

    protected internal override void OnUpdate()
    {
        if (IsPlaying && Asset is { } timeline) Show(timeline, Time, Time + (Unscaled ? Clock.UnscaledDelta : Clock.Delta));
    }

    void Show(Timeline timeline, float before, float time)
    {
        Time = Math.Min(time, timeline.Length);
        IsPlaying = Time < timeline.Length;
        foreach (var (keys, node) in nodes) keys.Apply(node, Time);
        foreach (var clip in clips) clip.OnFrame(Time, timeline.Length);
        foreach (var (at, name) in timeline.Calls)
            if (at > before && at <= time) Called?.Invoke(name);
    }
}
