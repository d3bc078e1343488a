using Engine.Animation;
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

    public static void Gray(SceneObject? node, bool isGray)
    {
        if (isGray) node.ToGray();
        else node.BackGray();
    }

    protected override void OnStart() => Gray(Object, Switch);
}

/// <summary>Spins its node.</summary>
public sealed class Rotate : Behaviour
{
    /// <summary>In hundreds of degrees a second, counter-clockwise.</summary>
    public float speed = 1;

    protected override void OnUpdate() => Object.LocalRotation = (Object.LocalRotation + 100 * speed * Clock.Delta) % 360;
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
