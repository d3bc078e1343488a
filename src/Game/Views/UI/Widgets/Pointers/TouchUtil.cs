using Engine.Input;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>Recognises two fingers that spread or pinch on its node.</summary>
public sealed class TouchUtil : Behaviour, IPressHandler
{
    /// <summary>Pixels by which the fingers' distance must have changed.</summary>
    public float positiveValue = 60, negativeValue = -60;

    /// <summary>Every frame beyond those: true when spread, false when pinched.</summary>
    public Action<bool>? onDragCallBack;

    /// <summary>Of the first finger.</summary>
    public Action<PointerEvent>? onTouchPointerDown, onTouchPointerUp;

    readonly List<int> fingers = [];
    float startDistance;

    float? Distance =>
        fingers is [int first, int second] && Touches.Find(first) is { } one && Touches.Find(second) is { } other
            ? Vector2.Distance(one.Position, other.Position)
            : null;

    public static TouchUtil Get(SceneObject go) => go.GetOrAdd<TouchUtil>();

    public static void Remove(SceneObject go) => go.Get<TouchUtil>()?.Destroy();

    public void OnPointerDown(PointerEvent pointer)
    {
        if (fingers.Count == 2) return;
        fingers.Add(pointer.PointerId);
        if (Distance is { } distance) startDistance = distance;
        else onTouchPointerDown?.Invoke(pointer);
    }

    public void OnPointerUp(PointerEvent pointer)
    {
        bool wasFirst = fingers.IndexOf(pointer.PointerId) == 0;
        fingers.Remove(pointer.PointerId);
        if (wasFirst) onTouchPointerUp?.Invoke(pointer);
    }

    protected override void OnUpdate()
    {
        float? change = Distance - startDistance;
        if (change >= positiveValue) onDragCallBack?.Invoke(true);
        else if (change <= negativeValue) onDragCallBack?.Invoke(false);
    }

    protected override void OnDisable() => fingers.Clear();
}

/// <summary>Traces where the first finger is.</summary>
public sealed class TouchLog : Behaviour
{
    protected override void OnUpdate()
    {
        if (Touches.All is [var first, ..]) Debug.Log(first.Position);
    }
}
