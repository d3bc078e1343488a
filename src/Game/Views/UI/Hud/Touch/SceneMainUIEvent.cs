using Engine.Input;
using Engine.Interface;
using Engine.Scene;
using Engine.Time;

namespace Thornveil;

/// <summary>
/// Reports what fingers do on the world itself: one taps or holds, two pinch, and a third is ignored. Places are screen pixels.
/// </summary>
public sealed class SceneMainUIEvent : Behaviour, IPressHandler
{
    const float Touching = 0.01f;

    public Action<Vector2>? onTouchPointerDown;

    /// <summary>Only of a press that no second finger has joined.</summary>
    public Action<Vector2>? onTouchPointerUp;

    /// <summary>Every frame of a lone press, whether the finger has moved or not.</summary>
    public Action<Vector2>? onTouchPointerDrag;

    /// <summary>Once when a lone finger has been down for a while, and then in every further frame.</summary>
    public Action<Vector2>? onTouchPointerLongPress, onTouchPointerKeepPress;

    /// <summary>The press has become a pinch, or was taken away: no up will come.</summary>
    public Action? onTouchPointerCancel;

    /// <summary>The fingers' distance, as a multiple of that in the last frame.</summary>
    public Action<float>? onTwoTouchDragCallBack;

    readonly List<int> fingers = [];
    float lastDistance, heldFor;
    bool isLonePress;

    public bool IsPinching => fingers.Count == 2;

    float Distance => Vector2.Distance(PlaceOf(fingers[0]), PlaceOf(fingers[1]));

    public void OnPointerDown(PointerEvent pointer)
    {
        if (IsPinching || pointer.PointerId == Touches.MouseFinger) return;
        fingers.Add(pointer.PointerId);
        if (IsPinching)
        {
            lastDistance = Distance;
            CancelPress();
            return;
        }
        isLonePress = true;
        heldFor = 0;
        onTouchPointerDown?.Invoke(pointer.Position);
    }

    public void OnPointerUp(PointerEvent pointer)
    {
        if (!fingers.Remove(pointer.PointerId) || !isLonePress) return;
        if (pointer.IsCanceled) CancelPress();
        else onTouchPointerUp?.Invoke(pointer.Position);
        isLonePress = false;
    }

    protected override void OnUpdate()
    {
        if (IsPinching)
        {
            if (lastDistance > Touching) onTwoTouchDragCallBack?.Invoke(Distance / lastDistance);
            lastDistance = Distance;
        }
        else if (isLonePress)
        {
            onTouchPointerDrag?.Invoke(PlaceOf(fingers[0]));
            bool wasLong = heldFor >= UIPointerUtil.LONG_PRESS_INTERVAL;
            heldFor += Clock.Delta;
            if (wasLong) onTouchPointerKeepPress?.Invoke(PlaceOf(fingers[0]));
            else if (heldFor >= UIPointerUtil.LONG_PRESS_INTERVAL) onTouchPointerLongPress?.Invoke(PlaceOf(fingers[0]));
        }
    }

    protected override void OnDisable()
    {
        fingers.Clear();
        CancelPress();
    }

    static Vector2 PlaceOf(int finger) => Touches.Find(finger)?.Position ?? default;

    void CancelPress()
    {
        if (isLonePress) onTouchPointerCancel?.Invoke();
        isLonePress = false;
    }
}
