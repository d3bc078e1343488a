using Engine.Animation;
using Engine.Interface;
using Engine.Scene;

namespace Vesk.Utils.Components;

/// <summary>Shrinks a button a little while it is pressed, even in a paused game.</summary>
public sealed class UIButtonScale : Behaviour, IPressHandler
{
    /// <summary>Its own node unless set.</summary>
    public SceneObject? tweenTarget;
    public Vector2 toScale = new(0.9f);

    /// <summary>For the whole way; a part of the way takes its part of the time.</summary>
    public float duration = 0.07f;

    Vector2 initScale;
    Tween? scaleTweener;

    /// <summary>0 at rest, 1 pressed all the way.</summary>
    float depth;

    /// <summary>How far it was moved to keep its middle in place, since it shrinks towards its pivot.</summary>
    Vector2 shift;

    SceneObject Target => tweenTarget ?? Object;

    public void OnPointerDown(PointerEvent pointer)
    {
        // Others may scale the button between two presses.
        if (depth == 0) initScale = Target.LocalScale;
        MoveTo(1);
    }

    public void OnPointerUp(PointerEvent pointer) => MoveTo(0);

    // A button that closes its panel is hidden before it has grown back.
    protected override void OnDisable()
    {
        scaleTweener?.Kill();
        if (depth != 0) Show(0);
    }

    void MoveTo(float goal)
    {
        scaleTweener?.Kill();
        if (goal == depth) return;
        float seconds = duration * Math.Abs(goal - depth);
        scaleTweener = Tween.To(depth, goal, seconds, Show).Eased(Ease.OutQuad).Unscaled().BoundTo(this);
    }

    void Show(float newDepth)
    {
        depth = newDepth;
        Target.LocalScale = initScale * Vector2.Lerp(Vector2.One, toScale, depth);

        var box = Target.Box();
        var newShift = box.Rect.Center * (initScale - Target.LocalScale);
        box.AnchoredPosition += newShift - shift;
        shift = newShift;
    }
}
