using Engine.Scene;
using Engine.Time;

namespace Engine.Interface;

public enum ScrollMovement
{
    /// <summary>Can be pulled beyond its ends and springs back.</summary>
    Elastic,
    Clamped,
    /// <summary>Has no ends.</summary>
    Free,
}

/// <summary>Content that is dragged behind a viewport and glides on. It moves on unscaled time.</summary>
public class ScrollRect : Widget, IDragHandler, IWheelHandler
{
    /// <summary>Units a second below which the content stands still.</summary>
    const float Standstill = 1;
    const float UnitsPerNotch = 55;

    /// <summary>How quickly the velocity follows the finger, per second.</summary>
    const float Responsiveness = 20;

    /// <summary>The finger that drags, where it took hold, and where the content was then.</summary>
    (int PointerId, Vector2 Point, Vector2 Content)? grip;
    Vector2 lastPosition;

    /// <summary>Once a frame in which the content has moved, with the <see cref="NormalizedPosition"/>.</summary>
    public event Action<Vector2>? ValueChanged;

    public LayoutBox? Content { get; set; }

    /// <summary>Its own node unless set.</summary>
    public LayoutBox? Viewport { get; set; }

    public bool Horizontal { get; set; }
    public bool Vertical { get; set; }
    public ScrollMovement Movement { get; set; }

    /// <summary>About how many seconds pulled content takes to spring most of the way back.</summary>
    public float Elasticity { get; set; } = 0.1f;

    public bool Inertia { get; set; } = true;

    /// <summary>The share of its velocity that gliding content keeps after a second.</summary>
    public float DecelerationRate { get; set; } = 0.135f;

    /// <summary>Units a second. Set it, and the content glides on from the next frame.</summary>
    [NotCopied] public Vector2 Velocity { get; set; }

    public bool IsDragging => grip is not null;

    /// <summary>0 at the left and at the bottom, 1 at the right and at the top.</summary>
    [NotCopied]
    public Vector2 NormalizedPosition
    {
        get
        {
            var (view, content) = Bounds();
            Vector2 way = view.Min - content.Min, hidden = content.Size - view.Size;
            return new(hidden.X > 0 ? way.X / hidden.X : 0, hidden.Y > 0 ? way.Y / hidden.Y : 1);
        }
        set
        {
            if (Content is null) return;
            Layout.Update(Content.Object);
            var (view, content) = Bounds();
            MoveTo(Content.AnchoredPosition + view.Min - value * (content.Size - view.Size) - content.Min);
            Velocity = Vector2.Zero;
        }
    }

    LayoutBox View => Viewport ?? Box;
    Vector2 Axes => new(Horizontal ? 1 : 0, Vertical ? 1 : 0);

    public void OnGrab(PointerEvent pointer) => Velocity = Vector2.Zero;

    public virtual void OnBeginDrag(PointerEvent pointer)
    {
        if (grip is not null || Content is null || View.ScreenToLocal(pointer.Position) is not { } point) return;
        grip = (pointer.PointerId, point, Content.AnchoredPosition);
        Velocity = Vector2.Zero;
    }

    public virtual void OnDrag(PointerEvent pointer)
    {
        if (grip is not { } held || held.PointerId != pointer.PointerId || View.ScreenToLocal(pointer.Position) is not { } point)
            return;
        var wanted = held.Content + point - held.Point;
        var beyond = Overshoot(wanted);
        MoveTo(wanted - beyond + (Movement == ScrollMovement.Elastic ? Resisted(beyond) : Vector2.Zero));
    }

    public virtual void OnEndDrag(PointerEvent pointer)
    {
        if (grip?.PointerId == pointer.PointerId) grip = null;
    }

    public virtual void OnWheel(PointerEvent pointer)
    {
        if (Content is null || IsDragging) return;
        var notches = Vertical ? -pointer.Wheel : new(pointer.Wheel.Y - pointer.Wheel.X, 0);
        var wanted = Content.AnchoredPosition + notches * UnitsPerNotch;
        MoveTo(wanted - Overshoot(wanted));
    }

    /// <summary>Every move of the content comes through here.</summary>
    protected virtual void SetContentPosition(Vector2 position) => Content!.AnchoredPosition = position;

    protected override void OnEnable() => lastPosition = Content?.AnchoredPosition ?? default;

    protected override void OnDisable()
    {
        grip = null;
        Velocity = Vector2.Zero;
    }

    protected internal override void OnLateUpdate()
    {
        float seconds = Clock.UnscaledDelta;
        if (Content is null || seconds <= 0) return;
        Layout.Update(Content.Object);
        if (!IsDragging) Glide(seconds);
        else if (Inertia)
            Velocity = Vector2.Lerp(Velocity, (Content.AnchoredPosition - lastPosition) / seconds,
                Math.Min(1, Responsiveness * seconds));

        if (Content.AnchoredPosition == lastPosition) return;
        lastPosition = Content.AnchoredPosition;
        ValueChanged?.Invoke(NormalizedPosition);
    }

    void Glide(float seconds)
    {
        Vector2 position = Content!.AnchoredPosition, beyond = Overshoot(position), velocity = Velocity * Axes;
        for (int axis = 0; axis < 2; axis++)
        {
            if (Movement == ScrollMovement.Elastic && beyond[axis] != 0)
            {
                (float left, velocity[axis]) = SpringBack(beyond[axis], velocity[axis], seconds);
                position[axis] += left - beyond[axis];
                continue;
            }
            velocity[axis] *= Inertia ? MathF.Pow(DecelerationRate, seconds) : 0;
            if (Math.Abs(velocity[axis]) < Standstill) velocity[axis] = 0;
            position[axis] += velocity[axis] * seconds;
        }
        Velocity = velocity;
        MoveTo(Movement == ScrollMovement.Clamped ? position - Overshoot(position) : position);
    }

    /// <summary>A spring damped just enough not to swing.</summary>
    (float Beyond, float Velocity) SpringBack(float beyond, float velocity, float seconds)
    {
        float rate = 2 / Elasticity, fade = MathF.Exp(-rate * seconds), drift = (velocity + rate * beyond) * seconds;
        beyond = (beyond + drift) * fade;
        velocity = (velocity - rate * drift) * fade;
        return Math.Abs(velocity) < Standstill && Math.Abs(beyond) < 1 ? (0, 0) : (beyond, velocity);
    }

    /// <summary>The further content is pulled beyond its end, the less it follows.</summary>
    Vector2 Resisted(Vector2 beyond) => beyond / (new Vector2(2) + Vector2.Abs(beyond) / Vector2.Max(Vector2.One, View.Size));

    void MoveTo(Vector2 position)
    {
        var now = Content!.AnchoredPosition;
        position = new(Horizontal ? position.X : now.X, Vertical ? position.Y : now.Y);
        if (position != now) SetContentPosition(position);
    }

    /// <summary>How far beyond its ends the content would be at this position.</summary>
    Vector2 Overshoot(Vector2 position)
    {
        const float Rounding = 0.01f;
        if (Movement == ScrollMovement.Free) return Vector2.Zero;
        var (view, content) = Bounds();
        content = content.Move(position - Content!.AnchoredPosition);
        var gapAtLowerLeft = Vector2.Max(Vector2.Zero, content.Min - view.Min);
        var gapAtUpperRight = Vector2.Min(Vector2.Zero, content.Max - view.Max);
        var beyond = (gapAtLowerLeft + gapAtUpperRight) * Axes;
        return beyond.Length() < Rounding ? Vector2.Zero : beyond;
    }

    /// <summary>Both in the viewport's space. Content that is too small counts as grown around its pivot.</summary>
    (Rect View, Rect Content) Bounds()
    {
        if (Content is null) return (View.Rect, View.Rect);
        var content = Content.BoundsIn(View.Object);
        var lacking = Vector2.Max(Vector2.Zero, View.Size - content.Size);
        return (View.Rect, new(content.Min - lacking * Content.Pivot, content.Size + lacking));
    }
}
