using Engine.Graphics;
using Engine.Input;
using Engine.Interface;
using Engine.Scene;
using Engine.Time;

namespace Thornveil;

/// <summary>Recognises a sideways swipe from its node: a long one, or a short fling. Positive is to the right.</summary>
public sealed class MyDragEventUtil : UIPointerUtil
{
    const float FlingVelocityPixelsPerSecond = 800, FlingMinDistanceRatio = 0.2f;

    public Action? onDragPositive, onDragNegative, onDragInvalid;

    /// <summary>The way so far, in lengths of a swipe.</summary>
    public Action<float>? onProgressChange;

    /// <summary>The length of a swipe, as a share of the screen's width.</summary>
    public float dragDistanceCoefficient = 0.05f;

    int? touchFingerId;
    float startX, lastX, velocityX;

    float SwipeLength => Math.Max(dragDistanceCoefficient * Screen.Size.X, 1);

    public static new MyDragEventUtil Get(SceneObject go) => go.GetOrAdd<MyDragEventUtil>();

    public bool IsPositiveSwipe(float delta) => IsSwipe(delta, velocityX);

    public bool IsNegativeSwipe(float delta) => IsSwipe(-delta, -velocityX);

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        BeginTracking(pointer);
    }

    /// <summary>A button within the node keeps the press to itself until the finger moves.</summary>
    public override void OnBeginDrag(PointerEvent pointer)
    {
        base.OnBeginDrag(pointer);
        BeginTracking(pointer);
    }

    public override void OnPointerUp(PointerEvent pointer)
    {
        base.OnPointerUp(pointer);
        EndTracking(pointer.PointerId, pointer.Position.X);
    }

    public override void OnEndDrag(PointerEvent pointer)
    {
        EndTracking(pointer.PointerId, pointer.Position.X);
        base.OnEndDrag(pointer);
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (touchFingerId is not { } finger) return;
        if (Touches.Find(finger) is not { IsOver: false } touch)
        {
            EndTracking(finger, lastX);
            return;
        }
        if (Clock.UnscaledDelta is > 0.0001f and < 0.1f)
            velocityX = float.Lerp(velocityX, (touch.Position.X - lastX) / Clock.UnscaledDelta, 0.45f);
        lastX = touch.Position.X;
        onProgressChange?.Invoke((lastX - startX) / SwipeLength);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        touchFingerId = null;
    }

    bool IsSwipe(float way, float speed) =>
        way >= SwipeLength || (way >= FlingMinDistanceRatio * SwipeLength && speed >= FlingVelocityPixelsPerSecond);

    void BeginTracking(PointerEvent pointer)
    {
        if (touchFingerId is not null) return;
        touchFingerId = pointer.PointerId;
        startX = pointer.PressPosition.X;
        lastX = pointer.Position.X;
        velocityX = 0;
    }

    void EndTracking(int finger, float x)
    {
        if (finger != touchFingerId) return;
        touchFingerId = null;
        float delta = x - startX;
        onProgressChange?.Invoke(delta / SwipeLength);
        if (IsPositiveSwipe(delta)) onDragPositive?.Invoke();
        else if (IsNegativeSwipe(delta)) onDragNegative?.Invoke();
        else onDragInvalid?.Invoke();
    }
}
