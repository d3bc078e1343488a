namespace Benchmarks;

/// <summary>Prints each figure as it comes, beside a reference from the same run, because machines differ.</summary>
sealed class Report(bool asTsv)
{
    const string Row = "  {0,-62} {1,11} {2,9} {3,10}  {4}";

    string group = "";

    public bool AllWithinBudget { get; private set; } = true;

    public void Begin(string name)
    {
        group = name;
        if (!asTsv) Console.WriteLine($"\n{name}\n{Row}", "", "median", "× ref.", "allocated", "budget");
    }

    /// <summary>Prints a reference and hands it back, for the figures that are compared with it.</summary>
    public Timing Reference(string name, Timing timing)
    {
        Add($"reference: {name}", timing, timing);
        return timing;
    }

    public void Add(string name, Timing timing, Timing reference, Budget budget = default)
    {
        double ratio = timing.Seconds / reference.Seconds;
        bool isKept = budget.Allows(timing, ratio);
        AllWithinBudget &= isKept;

        if (asTsv) Console.WriteLine($"{group}: {name}\t{timing.Seconds * 1e3:0.######}\tms\t{ratio:0.###}");
        else Console.WriteLine(Row, name, Show(timing.Seconds), $"{ratio:0.00}", $"{timing.Bytes:N0} B",
            Show(budget) + (isKept ? "" : "  MISSED"));
    }

    /// <summary>For what is not a time, such as megabytes or messages lost.</summary>
    public void AddAmount(string name, double amount, string unit, double? most = null)
    {
        bool isKept = !(amount > most);
        AllWithinBudget &= isKept;

        if (asTsv) Console.WriteLine($"{group}: {name}\t{amount:0.###}\t{unit}\t");
        else Console.WriteLine(Row, name, $"{amount:0.##} {unit}", "", "", $"{most}{(isKept ? "" : "  MISSED")}");
    }

    static string Show(Budget budget) => string.Join(", ", new[]
    {
        budget.Seconds is { } seconds ? Show(seconds) : null,
        budget.Ratio is { } ratio ? $"{ratio} ×" : null,
        budget.ForbidsAllocation ? "0 B" : null,
    }.OfType<string>());

    static string Show(double seconds) => seconds switch
    {
        < 1e-3 => $"{seconds * 1e6:0.##} µs",
        < 1 => $"{seconds * 1e3:0.##} ms",
        _ => $"{seconds:0.##} s",
    };
}
