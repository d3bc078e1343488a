using ThornveilWorldSystem;

namespace Benchmarks;

/// <summary>What the first day costs somebody who plays on 普通, each time in another world.</summary>
sealed class NewcomerBench() : BenchGroup("newcomer")
{
    const int SecondsADay = (int)WorldTimeSystem.SecondsADay, SecondsToDusk = SecondsADay / 2;
    const int Days = 3, Errands = 10, WoolForABed = 4;

    /// <summary>By then as many animals stand around him as ever will.</summary>
    const int SecondsToFillTheLand = 90;

    public override void Run(Report report)
    {
        AddFirstDays(report, $"deaths on {Days} first days, idle at the stone of recall", hasSword: false, most: 58);
        AddFirstDays(report, $"deaths on {Days} first days, striking at attackers with a wooden sword", hasSword: true, most: 12);
        AddErrands(report);
    }

    static void AddFirstDays(Report report, string name, bool hasSword, int most)
    {
        List<string> killers = [];
        for (uint seed = 1; seed <= Days; seed++)
        {
            using var newcomer = new Newcomer(seed, hasSword);
            newcomer.StayAtTheStone(SecondsADay);
            killers.AddRange(newcomer.Killers);
        }
        report.AddAmount(name, killers.Count, "", most);
        AddKillers(report, killers);
    }

    static void AddErrands(Report report)
    {
        List<string> killers = [];
        int late = 0;
        for (uint seed = 1; seed <= Errands; seed++)
        {
            using var newcomer = new Newcomer(seed, hasSword: true);
            newcomer.StayAtTheStone(SecondsToFillTheLand);
            newcomer.CutWool(WoolForABed, SecondsToDusk - SecondsToFillTheLand);
            killers.AddRange(newcomer.Killers.Take(1));
            if (newcomer.Killers.Count == 0 && Newcomer.Wool < WoolForABed) late++;
        }
        report.AddAmount($"of {Errands} who cut the wool for a bed, how many die", killers.Count, "", most: 1);
        AddKillers(report, killers);
        report.AddAmount("  how many still lack some at dusk", late, "");
    }

    static void AddKillers(Report report, List<string> killers)
    {
        foreach (var (name, deaths) in killers.CountBy(name => name)) report.AddAmount($"    {name}", deaths, "");
    }
}
