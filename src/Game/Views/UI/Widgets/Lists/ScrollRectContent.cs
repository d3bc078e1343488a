using Engine.Interface;
using Engine.Scene;

namespace Vesk.Utils.Components;

/// <summary>Reports what happens at the two ends of a scroll rect: first the top or right one, then the other.</summary>
public sealed class ScrollRectContent : Behaviour
{
    /// <summary>More than <see cref="spaceExceed"/> is hidden beyond the end.</summary>
    public Delegates.D_BoolBool? onExceedChange;

    /// <summary>The content is pulled past the end by more than <see cref="spaceBreak"/>.</summary>
    public Delegates.D_BoolBool? onBreakChange;

    /// <summary>That of its own node unless set.</summary>
    public ScrollRect? scrollRect;

    public Arrangement arrangement;
    public float spaceExceed, spaceBreak;

    (bool, bool) exceeds, breaks;

    protected override void OnStart()
    {
        scrollRect ??= Object.Get<ScrollRect>();
        if (scrollRect is null)
        {
            Debug.LogError("scrollRect is null in ScrollRectContentExceed");
            return;
        }
        scrollRect.ValueChanged += OnScrollRectValueChanged;
        OnScrollRectValueChanged(scrollRect.NormalizedPosition);
    }

    protected override void OnDestroy() => onExceedChange = onBreakChange = null;

    static void Report(ref (bool, bool) known, (bool, bool) now, Delegates.D_BoolBool? listener)
    {
        if (listener is null || known == now) return;
        known = now;
        listener(now.Item1, now.Item2);
    }

    void OnScrollRectValueChanged(Vector2 position)
    {
        int axis = (int)arrangement;
        float hidden = Math.Max(0, (scrollRect!.Content!.Size - (scrollRect.Viewport ?? scrollRect.Box).Size)[axis]);
        float beyondSecond = position[axis] * hidden, beyondFirst = hidden - beyondSecond;
        Report(ref breaks, (beyondFirst < -spaceBreak, beyondSecond < -spaceBreak), onBreakChange);
        Report(ref exceeds, (beyondFirst > spaceExceed, beyondSecond > spaceExceed), onExceedChange);
    }
}
