using Engine.Interface;

namespace Thornveil;

/// <summary>Fades all that is at and below its node.</summary>
public sealed class UITweenAlpha() : UITween<float>(inValue: 1, outValue: 0)
{
    protected override float Mix(float from, float to, float share) => float.Lerp(from, to, share);

    protected override void Show(float value) => Object.GetOrAdd<OpacityGroup>().Alpha = value;
}

/// <summary>Fades the picture of its node alone.</summary>
public sealed class UITweenImageAlpha() : UITween<float>(inValue: 1, outValue: 0)
{
    protected override float Mix(float from, float to, float share) => float.Lerp(from, to, share);

    protected override void Show(float value)
    {
        if (Object.Get<Image>() is { } image) image.Color = image.Color.WithAlpha(value);
    }
}

public sealed class UITweenScale() : UITween<float>(inValue: 1.5f, outValue: 1)
{
    /// <summary>The axes that it scales.</summary>
    public bool x = true, y = true;

    /// <summary>Turns back as soon as it is in, or out. Both together pulse for ever.</summary>
    public bool popIn, popOut;

    protected override bool GoesTheWholeWay => false;

    protected override float Mix(float from, float to, float share) => float.Lerp(from, to, share);

    protected override void Show(float value) =>
        Object.LocalScale = new(x ? value : Object.LocalScale.X, y ? value : Object.LocalScale.Y);

    protected override void Arrive(bool isIn)
    {
        if (isIn ? popIn : popOut) State = !isIn;
        base.Arrive(isIn);
    }
}

public sealed class UITweenPosition : UITween<Vector2>
{
    /// <summary>The axes that it moves along.</summary>
    public bool x = true, y = true;

    /// <summary>The values count from where the node stood at first.</summary>
    public bool relative;

    Vector2? origin;

    public UITweenPosition() : base(Vector2.Zero, Vector2.Zero) => easeTypeIn = Ease.OutCubic;

    protected override Vector2 Mix(Vector2 from, Vector2 to, float share) => Vector2.Lerp(from, to, share);

    protected override void Show(Vector2 value)
    {
        var now = Object.Box().AnchoredPosition;
        if (relative) value += origin ??= now;
        Object.Box().AnchoredPosition = new(x ? value.X : now.X, y ? value.Y : now.Y);
    }
}

/// <summary>Changes the gradient of its node's label.</summary>
public sealed class UITweenTMP : UITween<TextGradient>
{
    static readonly TextGradient Plain = new(Color.White, Color.White);

    public UITweenTMP() : base(Plain, Plain) => startState = false;

    /// <summary>The label keeps the gradient of its skin until the first change.</summary>
    protected override void OnStart() { }

    protected override TextGradient Mix(TextGradient from, TextGradient to, float share) =>
        new(Color.Lerp(from.From, to.From, share), Color.Lerp(from.To, to.To, share), to.Across);

    protected override void Show(TextGradient value) => Object.Get<Label>()?.Gradient = value;
}
