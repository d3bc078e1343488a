using Engine.Interface;
using Engine.Scene;
using Engine.Time;

namespace Thornveil;

/// <summary>A stick on the screen: its knob follows one finger within a circle and springs back when it is let go.</summary>
public sealed class JoyStick : Behaviour, IPressHandler, IDragHandler
{
    /// <summary>The share of its way back that the knob covers in a second.</summary>
    const float SpringRate = 24;

    /// <summary>At most 1 long, with every move of the finger; zero when it lets go.</summary>
    public Action<Vector2>? onDragVectorChange;

    public Action? onPointerDown, onPointerUp;

    /// <summary>The finger was taken away, or the stick from under it. The up and the zero follow.</summary>
    public Action? onPointerCancel;

    /// <summary>The knob.</summary>
    public LayoutBox content = null!;

    /// <summary>How far the knob goes; half its width unless set.</summary>
    public float _mRadius;

    int? finger;

    float Radius => _mRadius > 0 ? _mRadius : content.Size.X / 2;

    public void OnPointerDown(PointerEvent pointer)
    {
        if (finger is not null) return;
        finger = pointer.PointerId;
        onPointerDown?.Invoke();
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (pointer.PointerId != finger) return;
        var box = Object.Box();
        var way = box.ScreenToLocal(pointer.Position)!.Value - box.ScreenToLocal(pointer.PressPosition)!.Value;
        var push = way / Math.Max(Radius, way.Length());
        content.AnchoredPosition = push * Radius;
        onDragVectorChange?.Invoke(push);
    }

    public void OnPointerUp(PointerEvent pointer)
    {
        if (pointer.PointerId != finger) return;
        if (pointer.IsCanceled) onPointerCancel?.Invoke();
        LetGo();
    }

    protected override void OnUpdate()
    {
        if (finger is not null || content.AnchoredPosition == Vector2.Zero) return;
        var rest = content.AnchoredPosition * MathF.Exp(-SpringRate * Clock.UnscaledDelta);
        content.AnchoredPosition = rest.Length() < 1 ? Vector2.Zero : rest;
    }

    // A stick that is hidden under the finger never hears of the release, and the player would run on for ever.
    protected override void OnDisable()
    {
        if (finger is null) return;
        onPointerCancel?.Invoke();
        LetGo();
    }

    void LetGo()
    {
        finger = null;
        onPointerUp?.Invoke();
        onDragVectorChange?.Invoke(Vector2.Zero);
    }
}
