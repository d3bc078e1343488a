using Engine.Animation;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>One row of the <see cref="UIPickTip"/>: it comes in, steps back for a newer one, and leaves.</summary>
public sealed class UIPickTipItem : Behaviour
{
    const float ScaleStage1 = 0.95f, ScaleStage2 = 0.64f, ScaleOut = 0.38f, ScalePop = 0.85f;
    const float TimeSwitch = 0.32f, TimePop = 0.18f;

    static readonly Color KillTextColor = new(1, 0.45f, 0.45f);

    int count;
    bool hasSteppedBack;

    /// <summary>How high it stands before it comes in, as the newest, as the older one, and when it is gone.</summary>
    public float posYStart, posYStage1, posYStage2, posYEnd;

    public UIPickTip.Mode Mode { get; private set; }
    public string Name { get; private set; } = "";
    public bool IsLeaving { get; private set; }

    /// <summary>Height, scale and opacity, which always move together.</summary>
    Vector3 Look
    {
        get => new(Object.Box().AnchoredPosition.Y, Object.LocalScale.X, Object.Get<OpacityGroup>()!.Alpha);
        set
        {
            Object.Box().SetAnchoredPosY(value.X);
            Object.LocalScale = new(value.Y);
            Object.Get<OpacityGroup>()!.Alpha = value.Z;
        }
    }

    public void In(UIPickTip.Mode mode, string name, int firstCount)
    {
        Mode = mode;
        Name = name;
        count = firstCount;
        UpdateText();
        Look = new(posYStart, ScaleStage1, 0);
        MoveTo(new(posYStage1, 1, 1), TimeSwitch);
    }

    public void Add(int more)
    {
        count += more;
        UpdateText();
        Look = Look with { Y = ScalePop };
        MoveTo(new(posYStage1, 1, 1), TimePop);
    }

    public void Back()
    {
        if (hasSteppedBack) Leave(posYEnd);
        else MoveTo(new(posYStage2, ScaleStage2, 1), TimeSwitch);
        hasSteppedBack = true;
    }

    public void Out() => Leave(Look.X);

    void Leave(float height)
    {
        IsLeaving = true;
        MoveTo(new(height, ScaleOut, 0), TimeSwitch).OnComplete(() => Object.Destroy());
    }

    Tween MoveTo(Vector3 look, float seconds)
    {
        Tweens.Kill(this);
        return Tween.To(() => Look, look, seconds, value => Look = value).Eased(Ease.OutCubic).BoundTo(this);
    }

    void UpdateText()
    {
        var label = Object.Find("Text")!.Get<Label>()!;
        label.Text = count > 1 ? $"{Name} x{count}" : Name;
        if (Mode != UIPickTip.Mode.Kill) return;
        label.Text = $"击败 {label.Text}";
        label.Color = KillTextColor;
    }
}
