namespace Thornveil.Relay;

/// <summary>
/// Compares what somebody sends with what he may send on average. He can save up for a minute, and be in debt for another.
/// Several may share it.
/// </summary>
sealed class RateLimiter(int bytesPerSecond)
{
    /// <summary>What a message costs besides its bytes; a flood of tiny ones must count too.</summary>
    const int OverheadBytes = 64;

    static readonly TimeSpan MaxSavings = TimeSpan.FromMinutes(1), MaxDebt = TimeSpan.FromMinutes(1);

    readonly Lock gate = new();

    /// <summary>When all this would have been sent at the average rate.</summary>
    TimeSpan due;

    /// <summary>Returns how long the message has to wait for those before it. Zero or less means not at all.</summary>
    public TimeSpan Count(int messageBytes)
    {
        var now = MonotonicClock.Now;
        lock (gate)
        {
            if (due < now) due = now;
            var wait = due - now - MaxSavings;
            due += TimeSpan.FromSeconds((double)(messageBytes + OverheadBytes) / bytesPerSecond);
            if (due > now + MaxSavings + MaxDebt) due = now + MaxSavings + MaxDebt;
            return wait;
        }
    }
}
