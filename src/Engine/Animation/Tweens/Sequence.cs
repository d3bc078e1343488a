namespace Engine.Animation;

/// <summary>
/// Tweens one after the other or side by side, played as one:
/// <c>new Sequence().Then(rise).With(fadeIn).Wait(2).Then(fadeOut)</c>.
/// The sequence's clock, owner and loops apply to all of them. It only plays forwards.
/// </summary>
public sealed class Sequence : Tween
{
    readonly List<(float Start, Tween Tween)> parts = [];
    float length, shown;

    public override float Duration => length;

    /// <summary>Starts when everything so far has ended.</summary>
    public Sequence Then(Tween tween) => At(length, tween);

    public Sequence Call(Action action) => Then(After(0, action));

    public Sequence Wait(float seconds)
    {
        length += seconds;
        return this;
    }

    public Sequence At(float start, Tween tween)
    {
        if (float.IsInfinity(tween.WholeDuration)) throw new ArgumentException("An endless tween cannot be part of a sequence.");
        tween.IsInSequence = true;
        parts.Add((start, tween));
        length = Math.Max(length, start + tween.WholeDuration);
        return this;
    }

    private protected override void Show(float share)
    {
        if (share < shown || shown >= 1) parts.ForEach(part => part.Tween.Rewind());
        shown = share;
        foreach (var (start, tween) in parts)
            if (IsActive) tween.Seek(share * length - start);
    }
}
