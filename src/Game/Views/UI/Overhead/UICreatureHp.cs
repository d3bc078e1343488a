using Engine.Animation;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>The name and the health of a creature, over its head.</summary>
public sealed class UICreatureHp : Behaviour
{
    [NotCopied] public string CreatureName { get => NameLabel.Text; set => NameLabel.Text = value; }

    /// <summary>The shares of its health before and after the last hit.</summary>
    public (float Begin, float End) Change { get; private set; }

    Label NameLabel => Object.Find("nameT")!.Get<Label>()!;

    /// <summary>The bar runs from one share of the health to the other, and a paler one stays behind at the first.</summary>
    public void SetValue(float oldValue, float newValue)
    {
        Change = (Scalar.Clamp01(oldValue), Scalar.Clamp01(newValue));
        Object.Get<TimelinePlayer>()!.Replay();
    }
}

/// <summary>Moves the bars of the <see cref="UICreatureHp"/> that plays it.</summary>
public sealed class PlayableAssetCreatureHP : CustomClip
{
    const float BAR_WIDTH = 24, BAR2ND_WIDTH = 12, EDGE_POS_MIN = 0.08f, EDGE_POS_MAX = 3.92f;

    public SceneObject barTransform = null!, bar2ndTransform = null!, edgeTransform = null!;

    protected override void OnFrame(float time, float length)
    {
        var (begin, end) = Director.Object.Get<UICreatureHp>()!.Change;
        float value = float.Lerp(begin, end, time / length);
        barTransform.LocalScale = barTransform.LocalScale with { X = value * BAR_WIDTH };
        bar2ndTransform.LocalScale = bar2ndTransform.LocalScale with { X = begin * BAR2ND_WIDTH };
        edgeTransform.LocalPosition = edgeTransform.LocalPosition with { X = float.Lerp(EDGE_POS_MIN, EDGE_POS_MAX, value) };
    }
}
