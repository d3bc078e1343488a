using Engine.Animation;
using Engine.Scene;

namespace Thornveil;

/// <summary>A view whose body is a figure.</summary>
public class SurfaceController : SurfaceBase
{
    protected const int LoopTrack = 0, ActTrack = 1;

    public float Opacity
    {
        get;
        set => Renderer.Color = Renderer.Color.WithAlpha(field = value);
    } = 1;

    public float TimeScale
    {
        get;
        set => Renderer.Speed = field = value;
    } = 1;

    public FigureRenderer Renderer => field ??= Body.Get<FigureRenderer>()!;

    protected ClipClock Clips => Renderer.Figure.Clock;

    protected Outfit Outfit => Renderer.Figure.Outfit;

    /// <summary>Nothing of what it did on its last tile goes on.</summary>
    public override void Init(byte[] info, byte shape)
    {
        Clips.Clear();
        base.Init(info, shape);
    }

    public override void ShowLongInUse()
    {
        base.ShowLongInUse();
        SkipBeginnings();
    }

    /// <summary>It has long been at what it is doing, and so has all that belongs to it, such as a mount.</summary>
    public virtual void SkipBeginnings() => SkipBeginningsOf(Object);

    /// <summary>Creatures come into view in the midst of a fight, so it leaves no garbage.</summary>
    static void SkipBeginningsOf(SceneObject part)
    {
        part.Get<FigureRenderer>()?.Figure.Clock.SkipBeginnings();
        for (int child = 0; child < part.Children.Count; child++) SkipBeginningsOf(part.Children[child]);
    }

    /// <summary>Plays a clip once and goes on with another, which loops if it was made to.</summary>
    protected void PlayThen(int track, string first, string second)
    {
        Clips.Play(track, first, loops: false);
        Clips.Queue(track, second);
    }
}
