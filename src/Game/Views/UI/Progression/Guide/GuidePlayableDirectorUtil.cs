using Engine.Animation;
using Engine.Input;
using Engine.Scene;

namespace Thornveil;

/// <summary>
/// Shows the guide's current step over the view in whose skin it stands. A step is a timeline; while keys and mouse are in
/// use, a timeline of the same name with "-keys" at its end takes its place.
/// </summary>
public sealed class GuidePlayableDirectorUtil : Behaviour
{
    /// <summary>By step. Beyond the list nothing is shown.</summary>
    public Timeline[] mainGuideList = [];

    (int Step, bool Fingers)? shown;

    /// <summary>What the last timeline has shown is about to go.</summary>
    public event Action? Clearing;

    protected override void OnLateUpdate()
    {
        if (!Facade.HasInstance || shown == (GuideSys.Instance.MainStep, Touches.AreInUse)) return;
        shown = (GuideSys.Instance.MainStep, Touches.AreInUse);
        PlayMain(GuideSys.Instance.MainStep);
    }

    /// <summary>The step begins anew when it is seen again.</summary>
    protected override void OnDisable()
    {
        shown = null;
        Clear();
    }

    /// <summary>All of a step goes, even what stands elsewhere in the skin.</summary>
    void Clear()
    {
        Clearing?.Invoke();
        foreach (var part in Object.Children) part.Active = false;
    }

    void PlayMain(int step)
    {
        var player = Object.GetOrAdd<TimelinePlayer>();
        player.Stop();
        Clear();
        if (mainGuideList.ElementAtOrDefault(step) is not { } timeline) return;

        player.Root = Object.Parent;
        player.Play(Touches.AreInUse ? timeline : Timeline.Find($"{timeline.Name}-keys") ?? timeline);
    }
}
