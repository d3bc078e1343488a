namespace Thornveil.Relay;

/// <summary>The clock for all time limits. Unlike the time of day, nobody sets it while people play.</summary>
static class MonotonicClock
{
    public static TimeSpan Now => TimeSpan.FromMilliseconds(Environment.TickCount64);
}
