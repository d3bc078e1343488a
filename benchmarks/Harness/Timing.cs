using System.Diagnostics;

namespace Benchmarks;

/// <summary>How long one round of some work takes, and how many bytes it allocates on this thread.</summary>
readonly record struct Timing(double Seconds, long Bytes = 0)
{
    /// <summary>Long enough for the runtime to have replaced its first quick code with optimised code.</summary>
    static readonly TimeSpan WarmUp = TimeSpan.FromSeconds(0.6), Measuring = TimeSpan.FromSeconds(0.5);

    const int MinRounds = 5;

    /// <summary>The median of many rounds after a warm-up.</summary>
    /// <param name="prepare">Runs before each round and is not counted.</param>
    public static Timing Of(Action work, Action? prepare = null)
    {
        Rounds(work, prepare, WarmUp, 1);
        return Median(Rounds(work, prepare, Measuring, MinRounds));
    }

    public static Timing Once(Action work)
    {
        long bytes = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
        work();
        return new((double)(Stopwatch.GetTimestamp() - start) / Stopwatch.Frequency,
            GC.GetAllocatedBytesForCurrentThread() - bytes);
    }

    public static Timing Median(IReadOnlyCollection<Timing> rounds) => new(
        rounds.Select(round => round.Seconds).Order().ElementAt(rounds.Count / 2),
        rounds.Select(round => round.Bytes).Order().ElementAt(rounds.Count / 2));

    static List<Timing> Rounds(Action work, Action? prepare, TimeSpan duration, int minRounds)
    {
        var rounds = new List<Timing>();
        for (var watch = Stopwatch.StartNew(); rounds.Count < minRounds || watch.Elapsed < duration;)
        {
            prepare?.Invoke();
            rounds.Add(Once(work));
        }
        return rounds;
    }
}
