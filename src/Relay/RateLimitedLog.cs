namespace Thornveil.Relay;

/// <summary>Passes on only so many lines a minute, so that a flood cannot fill the disk.</summary>
public sealed class RateLimitedLog(ILogger log) : ILogger
{
    /// <summary>Far more than full rooms have to say, and less than a gigabyte a day.</summary>
    public const int MaxLinesAMinute = 6_000;

    readonly Lock gate = new();
    TimeSpan minuteEnds;
    int lines;

    public void Log<T>(LogLevel level, EventId id, T state, Exception? fault, Func<T, Exception?, string> format)
    {
        lock (gate)
        {
            if (MonotonicClock.Now > minuteEnds) BeginMinute();
            if (++lines > MaxLinesAMinute) return;
        }
        log.Log(level, id, state, fault, format);
    }

    public bool IsEnabled(LogLevel level) => log.IsEnabled(level);

    public IDisposable? BeginScope<T>(T state) where T : notnull => log.BeginScope(state);

    void BeginMinute()
    {
        if (lines > MaxLinesAMinute) log.LogWarning("{Count} more lines were left out", lines - MaxLinesAMinute);
        minuteEnds = MonotonicClock.Now + TimeSpan.FromMinutes(1);
        lines = 0;
    }
}
