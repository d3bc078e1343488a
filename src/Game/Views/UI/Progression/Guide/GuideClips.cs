using System.Text.RegularExpressions;
using Engine.Animation;
using Engine.Interface;

namespace Thornveil;

/// <summary>Words on a leaf of paper, and a line that grows from it to a control. Both follow the control from then on.</summary>
public sealed partial class PlayableAssetGuide : CustomClip
{
    /// <summary>An action in braces, such as "{Bag}", stands for its key.</summary>
    public string content = "";

    public LayoutBox targetRectTrans = null!;

    /// <summary>From the control's pivot: where the line ends, and the middle of the leaf.</summary>
    public Vector2 startOffset, endOffset;

    /// <summary>From the middle of the leaf: where the line begins.</summary>
    public Vector2 lineOffset;

    /// <summary>For words about the world, which has no control to point at.</summary>
    public bool hidesLine;

    GuideDialog dialog = null!;

    [GeneratedRegex(@"\{(\w+)\}")]
    private static partial Regex ActionName { get; }

    protected override void OnStart(float length)
    {
        dialog = Director.Object.Find("guideDialog")!.GetOrAdd<GuideDialog>();
        string words = ActionName.Replace(content, found => Enum.Parse<GameAction>(found.Groups[1].Value).Label());
        dialog.Show(this, words);
    }

    protected override void OnFrame(float time, float length) => dialog.Grown = length > 0 ? time / length : 1;
}

/// <summary>Dims all but one control.</summary>
public sealed class PlayableAssetGuideMask : CustomClip
{
    public Color maskColor;
    public LayoutBox lightRectTrans = null!;

    protected override void OnStart(float length)
    {
        var mask = Director.Object.Find("guideMask")!.Get<GuideMask>()!;
        mask.Color = maskColor;
        mask.Light = lightRectTrans;
        mask.Object.Active = true;
    }
}
