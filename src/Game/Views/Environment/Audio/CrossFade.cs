namespace ThornveilAudioSystem;

/// <summary>The share of a new sound while it takes the place of an old one; 1 when no fade runs.</summary>
sealed class CrossFade(float seconds)
{
    float left;

    public bool IsRunning => left > 0;
    public float Share => Scalar.SmoothStep(1, 0, left / seconds);

    public void Begin() => left = seconds;

    public void Advance(float delta) => left = Math.Max(0, left - delta);

    public void Finish() => left = 0;
}
