using Engine.Animation;
using Engine.Scene;

namespace Vesk.Utils.Components;

/// <summary>Plays the timeline of its node and reports how it ended.</summary>
public sealed class AnimationController : Behaviour
{
    const string PlayOverForAnimEvent = nameof(PlayOverForAnimEvent);

    /// <summary>The timeline has reached its closing event.</summary>
    public Delegates.D? PlayOver;

    /// <summary>The node was hidden before that.</summary>
    public Delegates.D? PlayBreak;

    TimelinePlayer? ani;

    public void Play() => ani?.Play();

    public void Play(string name) => ani?.Play(Timeline.Find(name));

    protected override void OnCreate()
    {
        ani = Object.Get<TimelinePlayer>();
        ani?.Called += call =>
        {
            if (call == PlayOverForAnimEvent) PlayOver?.Invoke();
        };
    }

    protected override void OnDisable()
    {
        if (ani is not { IsPlaying: true }) return;
        ani.Stop();
        PlayBreak?.Invoke();
    }
}
