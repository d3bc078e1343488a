using Engine.Animation;
using Engine.Graphics;
using Engine.Interface;
using Engine.Scene;

namespace Vesk.Utils.Components;

/// <summary>Now and then a gleam crosses the picture on its node.</summary>
public sealed class UIShiny : Behaviour
{
    public Ease AnimationEase = Ease.Linear;
    public int Loops = Tween.Forever;

    /// <summary>Of a sweep, and of the wait before it. A single sweep does not wait.</summary>
    public float Duration = 1, DelayTime = 3;

    /// <summary>The picture reaches from -1 to 1.</summary>
    public Vector2 StartAndEndValue = new(-2, 2);

    static readonly Color Gleam = new(0.5f, 0.5f, 0.5f);

    ShaderValues shine = null!;
    Tween sweeps = null!;

    /// <summary>The shader knows only pixels of the screen.</summary>
    protected override void OnLateUpdate()
    {
        var box = Object.Box();
        if (box.LocalToScreen(box.Rect.Min) is { } min && box.LocalToScreen(box.Rect.Max) is { } max)
            shine.Set("area", new Vector4(min, max.X, max.Y));
    }

    protected override void OnCreate()
    {
        // A copy of a node must not keep the material of its original, which lies elsewhere.
        var material = new Material("interface-shine");
        Object.Get<Graphic>()!.Material = material;
        shine = material.Values.Set("_ShinyColor", Gleam).Set("_Offset", StartAndEndValue.X);
        var sweep = Tween.To(StartAndEndValue.X, StartAndEndValue.Y, Duration, offset => shine.Set("_Offset", offset));
        float delay = Loops == 1 ? 0 : DelayTime;
        sweeps = new Sequence().At(delay, sweep.Eased(AnimationEase)).Looped(Loops).Kept().BoundTo(this);
    }

    protected override void OnEnable() => sweeps.Play();

    protected override void OnDisable() => sweeps.Pause();
}

/// <summary>The colour of the gleam on its node, as a setting that a timeline can animate.</summary>
public sealed class UIShinyColor : Behaviour
{
    public Color ShinyColor = Color.Black;

    protected override void OnLateUpdate() => Object.Get<Graphic>()?.Material?.Values.Set("_ShinyColor", ShinyColor);
}
