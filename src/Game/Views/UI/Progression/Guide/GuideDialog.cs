using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>Keeps the guide's leaf and its line at their control, which may slide, or be moved by the window's size.</summary>
public sealed class GuideDialog : Behaviour
{
    const float LineWidth = 4;

    /// <summary>Between the leaf and what it steps aside from.</summary>
    const float Gap = 48;

    PlayableAssetGuide? clip;

    /// <summary>The leaf stands at the lower right of this if it would cover it, below the buttons in the corner.</summary>
    public LayoutBox? KeepsClearOf { get; set; }

    /// <summary>How much of the line is drawn, from 0 to 1.</summary>
    public float Grown { get; set; }

    SceneObject Line => Object.Parent!.Find("guideLine")!;

    public void Show(PlayableAssetGuide step, string words)
    {
        clip = step;
        Grown = 0;
        Object.GetInChildren<Label>()!.Text = words;
        Object.Active = true;
        Line.Active = !step.hidesLine;
        OnLateUpdate();
    }

    protected override void OnLateUpdate()
    {
        if (clip is null) return;
        var target = Object.Parent!.ToLocal(clip.targetRectTrans.Object.ToWorld(Vector2.Zero));
        var leaf = Object.Box();
        leaf.AnchoredPosition = target + clip.endOffset;
        if (KeepsClearOf?.BoundsIn(Object.Parent!) is { } taken && leaf.BoundsIn(Object.Parent!).Overlaps(taken))
            leaf.AnchoredPosition = new(taken.Right + Gap + leaf.Size.X / 2, taken.Bottom + leaf.Size.Y / 2);

        var from = leaf.AnchoredPosition + clip.lineOffset;
        var way = target + clip.startOffset - from;
        var line = Line.Box();
        line.AnchoredPosition = from + way * Grown / 2;
        line.SizeDelta = new(way.Length() * Grown, LineWidth);
        Line.LocalRotation = float.RadiansToDegrees(MathF.Atan2(way.Y, way.X));
    }
}
