using Engine.Animation;
using Engine.Graphics;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>Now and then a gleam crosses the picture on its node.</summary>
public sealed class UIShiny : Behaviour
{
    public Ease AnimationEase = Ease.Linear;
    public int Loops = Tween.Forever;
    public float Duration = 1, DelayTime = 3;
    public Vector2 StartAndEndValue = new(-2, 2);

    Tween sweeps = null!;

    /// <summary>The picture gets a material of its own for this, once.</summary>
    internal static ShaderValues ShineOf(SceneObject node)
    {
        var picture = node.Get<Graphic>()!;
        if (picture.Material is not null) return picture.Material.Values;
        picture.Material = new("interface-shine");
        return picture.Material.Values.Set("_ShinyColor", Color.White);
    }

    protected override void OnLateUpdate()
    {
        var corners = Object.Rect().WorldCorners();
        ShineOf(Object).Set("area", new Vector4(corners[0], corners[2].X, corners[2].Y));
    }

    protected override void OnCreate()
    {
        var shine = ShineOf(Object).Set("_Offset", StartAndEndValue.X);
        var sweep = Tween.To(StartAndEndValue.X, StartAndEndValue.Y, Duration, offset => shine.Set("_Offset", offset));
        sweeps = new Sequence().At(Loops == 1 ? 0 : DelayTime, sweep.Eased(AnimationEase)).Looped(Loops).Kept().BoundTo(this);
    }

    protected override void OnEnable() => sweeps.Play();

    protected override void OnDisable() => sweeps.Pause();
}

/// <summary>The colour of the gleam on its node, as a setting that a timeline can animate.</summary>
public sealed class UIShinyColor : Behaviour
{
    public Color ShinyColor = Color.Black;

    protected override void OnLateUpdate() => UIShiny.ShineOf(Object).Set("_ShinyColor", ShinyColor);
}
