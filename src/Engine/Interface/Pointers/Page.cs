using Engine.Scene;
using Engine.Time;

namespace Engine.Interface;

/// <summary>
/// Marks a node that comes and goes as a whole: a view, a screen, a dialog. A player who double-clicks means what he saw, so his
/// second press does nothing on a page that has since come to the same spot. On a page that was there already it counts, even
/// in a list that was filled anew.
/// </summary>
public sealed class Page : Behaviour
{
    const double SlowestDoubleClickSeconds = 0.5;

    /// <summary>If it took long to come, the press was made before it could be seen.</summary>
    const int FramesToBeSeen = 3;

    double shownSince;
    int firstFrame;

    internal bool HasComeWithinDoubleClick(double firstPress) =>
        shownSince >= firstPress
        && (Clock.UnscaledElapsed - firstPress < SlowestDoubleClickSeconds || Clock.Frame - firstFrame < FramesToBeSeen);

    protected override void OnEnable()
    {
        shownSince = Clock.UnscaledElapsed;
        firstFrame = Clock.Frame;
    }
}
