using Engine.Scene;
using Engine.Time;

namespace Engine.Interface;

/// <summary>
/// Marks a node that comes and goes as a whole: a view, a screen, a dialog. Who double-clicks means what he saw, so his second
/// press does nothing on a page that has come to the same spot meanwhile. On a page that was there it counts, also in a list
/// that was filled anew.
/// </summary>
public sealed class Page : Behaviour
{
    internal double ShownSince { get; private set; }

    protected override void OnEnable() => ShownSince = Clock.UnscaledElapsed;
}
