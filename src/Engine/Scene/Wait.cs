using Engine.Time;

namespace Engine.Scene;

/// <summary>
/// What a routine yields. It may also yield null (the next frame), another <see cref="Routine"/>, the steps of one, or
/// a <see cref="Task"/>. A wait counts from the moment it is made, so make a new one each time.
/// </summary>
public sealed class Wait
{
    public static readonly Wait NextFrame = new(() => true);

    /// <summary>After the late updates and the presentation phase.</summary>
    public static readonly Wait EndOfFrame = new(() => true);

    readonly Func<bool> isOver;

    Wait(Func<bool> isOver) => this.isOver = isOver;

    internal bool IsOver => isOver();

    public static Wait Seconds(float seconds) => On(static () => Clock.Elapsed, seconds);

    /// <summary>Also passes while the time scale is 0.</summary>
    public static Wait RealSeconds(float seconds) => On(static () => Clock.UnscaledElapsed, seconds);

    public static Wait Until(Func<bool> condition) => new(condition);

    static Wait On(Func<double> clock, float seconds)
    {
        double end = clock() + seconds;
        return new(() => clock() >= end);
    }
}
