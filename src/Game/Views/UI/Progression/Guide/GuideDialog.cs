using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>Keeps the guide's leaf and its line at their control, which may slide, or be moved by the window's size.</summary>
public sealed class GuideDialog : Behaviour
{
    const float LineWidth = 4;

    PlayableAssetGuide? clip;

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
        Object.Rect().AnchoredPosition = target + clip.endOffset;

        var from = target + clip.endOffset + clip.lineOffset;
        var way = target + clip.startOffset - from;
        var line = Line.Rect();
        line.AnchoredPosition = from + way * Grown / 2;
        line.SizeDelta = new(way.Length() * Grown, LineWidth);
        Line.LocalRotation = float.RadiansToDegrees(MathF.Atan2(way.Y, way.X));
    }
}
