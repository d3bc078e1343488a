using static Thornveil.DayPalette;

namespace Thornveil;

public readonly record struct Shade(Color Color, float Intensity);

/// <summary>
/// A colour and its intensity around the clock, blended between keys, and over midnight from the last to the first.
/// </summary>
/// <param name="keys">By ascending hour.</param>
public sealed class DayCurve(params (float Hour, Color Color, float Intensity)[] keys)
{
    /// <param name="hour">From 0 to 24.</param>
    public Shade At(float hour)
    {
        int next = 0;
        while (next < keys.Length && keys[next].Hour <= hour) next++;
        var from = keys[next == 0 ? ^1 : next - 1];
        var to = keys[next % keys.Length];

        float share = HoursBetween(from.Hour, hour) / HoursBetween(from.Hour, to.Hour);
        return new(Color.Lerp(from.Color, to.Color, share), float.Lerp(from.Intensity, to.Intensity, share));
    }

    static float HoursBetween(float earlier, float later) => later >= earlier ? later - earlier : later - earlier + HoursPerDay;
}
