namespace Engine.Maths;

/// <summary>What <see cref="MathF"/> lacks.</summary>
public static class Scalar
{
    public static float Clamp01(float value) => Math.Clamp(value, 0f, 1f);

    /// <summary>Never beyond either end; <see cref="float.Lerp"/> is the unclamped one.</summary>
    public static float Lerp(float from, float to, float share) => from + (to - from) * Clamp01(share);

    /// <summary>How far along the way the value lies, 0 to 1; 0 when the ends are the same.</summary>
    public static float InverseLerp(float from, float to, float value) => from == to ? 0 : Clamp01((value - from) / (to - from));

    public static float SmoothStep(float from, float to, float share)
    {
        share = Clamp01(share);
        return from + (to - from) * share * share * (3 - 2 * share);
    }

    public static float MoveTowards(float current, float target, float maxStep) =>
        MathF.Abs(target - current) <= maxStep ? target : current + MathF.CopySign(maxStep, target - current);

    /// <summary>The value wrapped into [0, length), also from below zero.</summary>
    public static float Repeat(float value, float length) => value - MathF.Floor(value / length) * length;
}
