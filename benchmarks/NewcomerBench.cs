using Engine.Entities;
using ThornveilWorldSystem;

namespace Benchmarks;

/// <summary>What the first days and nights cost somebody who plays on 普通, each time in another world.</summary>
sealed class NewcomerBench() : BenchGroup("newcomer")
{
    const int SecondsADay = (int)WorldTimeSystem.SecondsADay, SecondsToDusk = SecondsADay / 2, SecondsANight = SecondsADay / 2;
    const int Worlds = 3, Errands = 10, Hunts = 8, WoolForABed = 4;

    /// <summary>By then as many animals stand around him as ever will.</summary>
    const int SecondsToFillTheLand = 90;

    public override void Run(Report report)
    {
        AddDeaths(report, $"deaths on {Worlds} first days, idle at the stone of recall", most: 58,
            Play(Worlds, sword: null, newcomer => newcomer.StayAtTheStone(SecondsADay)));
        AddDeaths(report, $"deaths on {Worlds} first days, striking at attackers with a wooden sword", most: 8,
            Play(Worlds, Newcomer.WoodenSword, newcomer => newcomer.StayAtTheStone(SecondsADay)));
        AddErrands(report);
        AddNights(report, night: 2, most: 25);
        AddNights(report, night: 3, most: 55);
        AddHunts(report, night: 3, most: 10);
    }

    static void AddErrands(Report report)
    {
        int late = 0;
        AddDeaths(report, $"deaths of {Errands} who cut the wool for a bed", most: 1,
            Play(Errands, Newcomer.WoodenSword, newcomer =>
            {
                newcomer.StayAtTheStone(SecondsToFillTheLand);
                newcomer.CutWool(WoolForABed, SecondsToDusk - SecondsToFillTheLand);
                if (newcomer.Killers.Count == 0 && Newcomer.Wool < WoolForABed) late++;
            }));
        report.AddAmount("  how many still lack some at dusk", late, "");
    }

    /// <summary>Until he has carried the stone home, a player starts outside, in each session and after each death.</summary>
    static void AddNights(Report report, int night, int most) =>
        AddDeaths(report, $"deaths on night {night} of {Worlds} worlds, at the stone with a wooden sword", most,
            Play(Worlds, Newcomer.WoodenSword, newcomer =>
            {
                SkipToDusk(night);
                newcomer.StayAtTheStone(SecondsANight);
            }));

    /// <summary>A player who follows the notebook has made iron before it asks for five skeletons.</summary>
    static void AddHunts(Report report, int night, int most)
    {
        int late = 0;
        AddDeaths(report, $"deaths on night {night} of {Hunts} worlds, on the hunt for five skeletons", most,
            Play(Hunts, Newcomer.IronSword, newcomer =>
            {
                SkipToDusk(night);
                newcomer.HuntSkeletons(SecondsANight);
                if (!Newcomer.HasHisSkeletons) late++;
            }));
        report.AddAmount("  how many still lack some at sunrise", late, "", most: 0);
    }

    static void SkipToDusk(int night) =>
        World.Default!.GetSystem<WorldTimeSystem>().WorldTime += (night - 1) * SecondsADay + SecondsToDusk;

    /// <summary>One name for each death.</summary>
    static List<string> Play(int worlds, int? sword, Action<Newcomer> play)
    {
        List<string> killers = [];
        for (uint seed = 1; seed <= worlds; seed++)
        {
            using var newcomer = new Newcomer(seed, sword);
            play(newcomer);
            killers.AddRange(newcomer.Killers);
        }
        return killers;
    }

    static void AddDeaths(Report report, string name, int most, List<string> killers)
    {
        report.AddAmount(name, killers.Count, "", most);
        foreach (var (killer, deaths) in killers.CountBy(killer => killer)) report.AddAmount($"    {killer}", deaths, "");
    }
}
