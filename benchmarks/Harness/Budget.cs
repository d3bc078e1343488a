namespace Benchmarks;

/// <summary>What a figure must stay below. The default asks nothing.</summary>
readonly record struct Budget(double? Seconds = null, double? Ratio = null, bool ForbidsAllocation = false)
{
    public static Budget Microseconds(double limit) => new(Seconds: limit / 1e6);

    public static Budget Milliseconds(double limit) => new(Seconds: limit / 1e3);

    public static Budget TimesTheReference(double limit) => new(Ratio: limit);

    public Budget WithoutAllocation => this with { ForbidsAllocation = true };

    public bool Allows(Timing timing, double ratio) =>
        !(timing.Seconds > Seconds || ratio > Ratio || ForbidsAllocation && timing.Bytes > 0);
}
