using Engine.Animation;
using Engine.Graphics;
using Engine.Interface;
using Engine.Scene;
using Engine.Time;

namespace Vesk.Utils.Components;

/// <summary>Greys all that is at and below its node.</summary>
public sealed class GraphicGray : Behaviour
{
    public bool Switch
    {
        get;
        set
        {
            field = value;
            if (IsRunning) OnStart();
        }
    } = true;

    protected override void OnStart()
    {
        if (Switch) Object.ToGray();
        else Object.BackGray();
    }
}

/// <summary>Spins its node.</summary>
public sealed class Rotate : Behaviour
{
    /// <summary>In hundreds of degrees a second, counter-clockwise.</summary>
    public float speed = 1;

    protected override void OnUpdate() => Object.LocalRotation = (Object.LocalRotation + 100 * speed * Clock.Delta) % 360;
}

/// <summary>Sweeps a band of light across the picture of its node, again and again.</summary>
public sealed class UIShiny : Behaviour
{
    public Ease AnimationEase = Ease.Linear;
    public int Loops = Tween.Forever;

    /// <summary>Of a sweep, and of the wait before it. A single sweep does not wait.</summary>
    public float Duration = 1, DelayTime = 3;

    /// <summary>The picture reaches from -1 to 1.</summary>
    public Vector2 StartAndEndValue = new(-2, 2);

    public Color ShinyColor = new(0.5f, 0.5f, 0.5f);

    readonly Material shine = new("interface-shine");
    Tween? sweeps;

    protected override void OnEnable()
    {
        Object.Get<Graphic>()?.Material = shine;
        shine.Values.Set("_ShinyColor", ShinyColor);
        Show(0);
        float wait = Loops == 1 ? 0 : DelayTime;
        sweeps = Tween.To(-wait / Duration, 1, wait + Duration, Show).Eased(Ease.Linear).Looped(Loops);
    }

    protected override void OnDisable() => sweeps?.Kill();

    void Show(float share) =>
        shine.Values.Set("_Offset", float.Lerp(StartAndEndValue.X, StartAndEndValue.Y, AnimationEase.At(Math.Max(0, share))));
}

/// <summary>Has the figures at and below its node begin their clip anew whenever it is shown.</summary>
public sealed class SkeletonAnimationAutoPlay : Behaviour
{
    protected override void OnEnable()
    {
        foreach (var image in Object.AllInChildren<FigureImage>())
            if (image.Figure.Clock[0] is { } playing) image.Figure.Clock.Play(0, playing.Clip.Name, playing.Loops);
    }
}
