using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>The moon is cut by a soft circle whose middle lies at <paramref name="Offset"/> across its face.</summary>
/// <param name="Type">0 is lit outside of the circle, 1 inside.</param>
/// <param name="Edge1">The circle's inner and outer radius; both 0 leave the moon whole.</param>
public readonly record struct MoonPhase(float Offset, float Type, float Edge1, float Edge2, float LightMultiplier);

/// <summary>
/// The paths of sun and moon. On their arcs x runs from -1 at the left edge of the picture to 1 at the right, and y from
/// 0 at the horizon to 1 at their highest.
/// </summary>
public static class Planets
{
    const float ArcWidth = 0.9f;

    /// <summary>The moon rises after the sun has set, and is gone before it is back.</summary>
    const float MoonHaste = 1.35f;

    /// <summary>The hours at which the glow passes from one to the other, and how long it fades before and after.</summary>
    const float GlowTurnsToSun = 5.5f, GlowTurnsToMoon = 18.5f, GlowFades = 0.4f;

    static readonly MoonPhase[] Phases =
    [
        new(0.3f, 0, 0.48f, 0.58f, 0.2f),
        new(1, 1, 0.5f, 0.65f, 1),
        new(0.65f, 1, 0.5f, 0.65f, 1.5f),
        new(0.5f, 1, 0, 0, 2.5f),
        new(0.35f, 1, 0.5f, 0.65f, 1.5f),
        new(0, 1, 0.5f, 0.65f, 1),
        new(0.7f, 0, 0.48f, 0.58f, 0.2f),
    ];

    /// <summary>Whether the glow in the sky is the sun's or the moon's.</summary>
    public static bool SunRules(float hour) => hour is > GlowTurnsToSun and < GlowTurnsToMoon;

    /// <summary>How much of the glow is seen: none when it passes to the other, or it would jump across the sky.</summary>
    public static float GlowAt(float hour) =>
        Scalar.SmoothStep(0, 1, Math.Min(Math.Abs(hour - GlowTurnsToSun), Math.Abs(hour - GlowTurnsToMoon)) / GlowFades);

    public static Vector2 SunAt(float hour) => OnArc(hoursPastTop: hour - 12);

    public static Vector2 MoonAt(float hour) => OnArc(hoursPastTop: hour switch
    {
        < 6 => hour * MoonHaste,
        > 18 => (hour - 24) * MoonHaste,
        _ => 12,
    });

    /// <summary>The next phase comes at noon, unseen. Before a world's first noon there is none.</summary>
    public static MoonPhase PhaseAt(float worldTime)
    {
        int noons = (int)MathF.Floor(worldTime / WorldTimeSystem.SecondsADay - 0.5f);
        return noons >= 0 ? Phases[noons % Phases.Length] : default;
    }

    static Vector2 OnArc(float hoursPastTop)
    {
        var (across, up) = MathF.SinCos(hoursPastTop / DayPalette.HoursPerDay * MathF.Tau);
        return new(ArcWidth * across, up);
    }
}
