using System.Diagnostics;

namespace Engine.Time;

/// <summary>
/// The clocks of the frame. Scaled time is the simulation's and stops with <see cref="Scale"/> 0; unscaled time
/// advances once a frame whatever happens; real time also runs inside a frame.
/// </summary>
public static class Clock
{
    public const float FixedStep = 1f / 60;

    /// <summary>
    /// A frame this close to one fixed step, or to the two of a frame on battery, counts as exactly that, so that motion never
    /// judders.
    /// </summary>
    const double SnapTolerance = 0.003, HalfRateSnapTolerance = 0.001;

    /// <summary>After a longer stall the simulation goes on as if only this much had passed.</summary>
    const float LongestDelta = 1f / 3;

    /// <summary>
    /// The most that voices, tweens and ticks live through in one frame. Windows counts the hours in which the machine slept as
    /// one frame; only the clocks themselves take them in.
    /// </summary>
    const float LongestUnscaledDelta = 60;

    static long started = Stopwatch.GetTimestamp();

    public static float Scale { get; set => field = Math.Max(0, value); } = 1;

    public static int Frame { get; private set; }
    public static float Delta { get; private set; }
    public static double Elapsed { get; private set; }
    public static float UnscaledDelta { get; private set; }
    public static double UnscaledElapsed { get; private set; }

    /// <summary>
    /// True in tests and scenarios: every clock then moves by frames alone, so that a run repeats exactly. Work that
    /// is cut into slices by a stopwatch should take a fixed amount a frame instead.
    /// </summary>
    public static bool IsScripted { get; private set; }

    /// <summary>Seconds since the start.</summary>
    public static double Real => IsScripted ? UnscaledElapsed : Stopwatch.GetElapsedTime(started).TotalSeconds;

    internal static void Advance(double seconds)
    {
        float passed = Snap(seconds);
        UnscaledDelta = Math.Min(passed, LongestUnscaledDelta);
        Delta = Math.Min(passed, LongestDelta) * Scale;
        UnscaledElapsed += passed;
        Elapsed += Delta;
        Frame++;
    }

    static float Snap(double seconds)
    {
        if (Math.Abs(seconds - FixedStep) <= SnapTolerance) return FixedStep;
        if (Math.Abs(seconds - 2 * FixedStep) <= HalfRateSnapTolerance) return 2 * FixedStep;
        return (float)seconds;
    }

    internal static void Restart(bool scripted)
    {
        started = Stopwatch.GetTimestamp();
        IsScripted = scripted;
        Scale = 1;
        Frame = 0;
        Delta = 0;
        Elapsed = 0;
        UnscaledDelta = 0;
        UnscaledElapsed = 0;
    }
}
