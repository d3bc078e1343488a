using Engine.Time;

namespace Thornveil;

/// <summary>
/// One frame's step on the way from a to b, on scaled time. Those with a timer advance it and take <c>time</c> in all.
/// The game does not use it: what moves by itself is a <c>Tween</c>.
/// </summary>
public static class Lerp
{
    public static float LerpLinear(float a, float b, ref float timer, float time) => float.Lerp(a, b, Advance(ref timer, time));

    public static Vector2 LerpLinear(Vector2 a, Vector2 b, ref float timer, float time) =>
        Vector2.Lerp(a, b, Advance(ref timer, time));

    public static float LerpSin(float a, float b, ref float timer, float time) =>
        float.Lerp(a, b, float.SinPi(Advance(ref timer, time) / 2));

    public static Vector2 LerpSin(Vector2 a, Vector2 b, ref float timer, float time) =>
        Vector2.Lerp(a, b, LerpSin(0, 1, ref timer, time));

    public static Vector2 LerpSmootherstep(Vector2 a, Vector2 b, ref float timer, float time)
    {
        float t = Advance(ref timer, time);
        return Vector2.Lerp(a, b, t * t * t * (t * (6 * t - 15) + 10));
    }

    /// <summary>Covers this share of what is left each second; a long frame overshoots.</summary>
    public static float LerpDis(float a, float b, float speed) => a + (b - a) * speed * Clock.Delta;

    public static Vector2 LerpDis(Vector2 a, Vector2 b, float speed) => a + (b - a) * speed * Clock.Delta;

    /// <summary>In degrees, the short way round.</summary>
    public static float LerpDisAngle(float a, float b, float speed) =>
        a + (180 - Scalar.Repeat(180 - (b - a), 360)) * speed * Clock.Delta;

    static float Advance(ref float timer, float time)
    {
        timer += Clock.Delta;
        return timer >= time ? 1 : Scalar.Clamp01(timer / time);
    }
}
