using static Thornveil.DayPalette;

namespace Thornveil;

public readonly record struct Shade(Color Color, float Intensity)
{
    public static Shade Lerp(Shade from, Shade to, float share) =>
        new(Color.Lerp(from.Color, to.Color, share), float.Lerp(from.Intensity, to.Intensity, share));
}

/// <summary>
/// A colour and its intensity around the clock, blended between keys, and over midnight from the last to the first.
/// </summary>
/// <param name="keys">By ascending hour.</param>
public sealed class DayCurve(params (float Hour, Color Color, float Intensity)[] keys)
{
    /// <summary>The rhythm of all painted light, so that the ground and the sky turn together.</summary>
    public static DayCurve OfPhases(Color night, Color dawn, Color day, Color dusk) =>
        new((4.5f, night, 1), (6, dawn, 1), (8, day, 1), (16, day, 1), (18, dusk, 1), (20, night, 1));

    /// <param name="hour">From 0 to 24.</param>
    public Shade At(float hour)
    {
        int next = 0;
        while (next < keys.Length && keys[next].Hour <= hour) next++;
        var from = keys[next == 0 ? ^1 : next - 1];
        var to = keys[next % keys.Length];

        float share = HoursBetween(from.Hour, hour) / HoursBetween(from.Hour, to.Hour);
        return Shade.Lerp(new(from.Color, from.Intensity), new(to.Color, to.Intensity), share);
    }

    static float HoursBetween(float earlier, float later) => later >= earlier ? later - earlier : later - earlier + HoursPerDay;
}
