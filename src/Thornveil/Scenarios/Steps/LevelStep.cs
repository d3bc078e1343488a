using System.Runtime.InteropServices;
using Engine.Graphics;
using Engine.Scene;
using Vesk.Framework;

namespace Thornveil.Scenarios;

/// <summary>
/// Finds leaks. The first third of the rounds fills caches and pools; of the other two the lowest values are compared, because
/// what merely comes and goes raises the peaks, and only what stays raises the floor.
/// </summary>
sealed class LevelStep() : Step("level READING +- N [and READING +- N ...] over N times STEP [; STEP ...]",
    "repeat the steps and print the readings of all rounds; fails if one keeps rising by more than that")
{
    const int Thirds = 3;

    sealed record Gauge(Reading Reading, float Allowance, List<double> Values);

    public override void Play(Words words, ScenarioPlayer player)
    {
        List<Gauge> gauges = [];
        do gauges.Add(new(Vocabulary.TakeReading(words), words.TryTake("+-") ? words.Float() : 0, []));
        while (words.TryTake("and"));
        int rounds = words.TryTake("over") ? words.Int() : 0;
        if (rounds < Thirds || !words.TryTake("times")) throw new StepFailure($"it is written \"{Usage}\", with 3 times or more");

        var body = words.TakeUntil();
        for (int round = 0; round < rounds; round++)
        {
            player.PlaySteps(body);
            foreach (var gauge in gauges) gauge.Values.Add(Convert.ToDouble(gauge.Reading.Read(words)));
        }

        foreach (var (reading, allowance, values) in gauges)
        {
            string all = string.Join(' ', values.Select(value => $"{value:0.#}"));
            Console.WriteLine($"{reading.Usage}: {all}; the floor moves by {RiseOf(values):0.#}, and may rise by {allowance}");
        }
        if (gauges.Find(gauge => RiseOf(gauge.Values) > gauge.Allowance) is { } leak)
            throw new StepFailure($"{leak.Reading.Usage} keeps rising");
    }

    static double RiseOf(List<double> values)
    {
        int third = values.Count / Thirds;
        return values[^third..].Min() - values[^(2 * third)..^third].Min();
    }
}

sealed class LeakReadings : IReadings
{
    const int KindsNamed = 20;

    delegate int Trim(nuint keptBytes);

    public IEnumerable<Reading> All =>
    [
        new("resident", "megabytes of the whole process, once both heaps have given back all they can", _ => Resident()),
        new("objects-in-use", "scene objects without the inactive roots, which wait in pools", _ => ObjectsInUse.Count()),
        new("objects-by-kind", "the views and roots with the most of those", _ => Commonest(ObjectsInUse.Select(KindOf))),
        new("idle-by-kind", "the pools with the most scene objects", _ => Commonest(IdleObjects.Select(KindOf))),
        new("entities-by-kind", "the commonest sets of components", _ => Commonest(Actors.Entities.Describe())),
    ];

    static IEnumerable<SceneObject> ObjectsInUse => SceneTree.Roots.Where(root => root.Active).SelectMany(root => root.Walk());

    static IEnumerable<SceneObject> IdleObjects => SceneTree.Roots.Where(root => !root.Active).SelectMany(root => root.Walk());

    static double Resident()
    {
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        TrimNativeHeap();
        return Environment.WorkingSet / 1e6;
    }

    /// <summary>Without a GPU the driver draws in the C heap, which keeps what is freed there unless it is asked.</summary>
    static void TrimNativeHeap()
    {
        Device.Finish();
        if (NativeLibrary.TryGetExport(NativeLibrary.GetMainProgramHandle(), "malloc_trim", out nint trim))
            Marshal.GetDelegateForFunctionPointer<Trim>(trim)(keptBytes: 0);
    }

    static string KindOf(SceneObject node) =>
        node.Parent is null || node.Get<ViewBase>() is not null ? node.Name : KindOf(node.Parent);

    static string Commonest(IEnumerable<string> kinds) => string.Concat(kinds.CountBy(kind => kind)
        .OrderByDescending(kind => kind.Value).Take(KindsNamed).Select(kind => $"\n  {kind.Value} {kind.Key}"));
}
