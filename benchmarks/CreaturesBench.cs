using Engine.Entities;
using Engine.Hosting;
using Thornveil;
using ThornveilCreatureComponent;
using ThornveilCreatureSystem;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;

namespace Benchmarks;

/// <summary>
/// All the systems of the game, frame by frame, in a generated world of the default size that is full of creatures.
/// </summary>
sealed class CreaturesBench() : BenchGroup("creatures")
{
    const int Minute = 3600, WarmUpFrames = 900;

    /// <summary>The player runs up and down these columns. Those who do not chase him live on this many around them.</summary>
    const int FirstColumn = 400, RunColumns = 60, ColumnsOfTheHerd = 320;

    const float ColumnsAFrame = 6.5f / 60, LastingThreat = 1_000_000;
    const int LakeWidth = 48, LakeDepth = 14, LakeRow = 440, Swimmers = 20;

    readonly List<Entity> creatures = [], chasers = [];
    XorShift32 random = new(1);
    int frame;

    static World World => World.Default!;
    static EntityManager Entities => World.Entities;
    static Entity Player => UnitManager.Instance.GetLocalPlayer();

    public override void Run(Report report)
    {
        var physics = report.Reference("the frame of ./bench units", UnitsBench.FrameOfOneCrowd());
        using var app = new ScratchApp();
        ScratchApp.EnterAsInPlay("bench", seed: 1);
        World.GetSystem<NatureCreateAnalysisSystem>().Enabled = false;
        report.Add("the same world without creatures", Timing.Median(Frames(Minute / 6, KeepTheChaseGoing)), physics);

        Populate(300, chasing: 100);
        HashSet<int> eventful = [];
        var frames = Frames(Minute, KeepTheChaseGoing, eventful);
        var usual = Timing.Median(frames);
        report.Add("300 creatures, 100 of them chasing", usual, physics, Budget.TimesTheReference(8).WithoutAllocation);
        report.Add("  the 99th percentile of a minute", Percentile99(frames), physics, Budget.Milliseconds(8));
        var calm = frames.Where((_, index) => !eventful.Contains(index)).ToList();
        int allocating = frames.Count(one => one.Bytes > 0), calmAllocating = calm.Count(one => one.Bytes > 0);
        report.AddAmount("  frames in which a unit is born or dies, shots too", eventful.Count, "");
        report.AddAmount("    those of them that allocate", allocating - calmAllocating, "");
        report.AddAmount("  other frames that allocate", calmAllocating, "");
        report.Add("    the one that allocates most", calm.MaxBy(one => one.Bytes), physics, new Budget().WithoutAllocation);

        Populate(1000, chasing: 333);
        report.Add("1,000 creatures, 333 chasing, against 300", Timing.Median(Frames(Minute / 6, KeepTheChaseGoing)), usual,
            Budget.TimesTheReference(4));

        FillLake();
        report.Add("20 swimmers, their target on the shore: 99th percentile", Percentile99(Frames(Minute / 3, KeepThemAngry)),
            physics, Budget.TimesTheReference(16));
    }

    static Timing Percentile99(List<Timing> frames) => frames.OrderBy(one => one.Seconds).ElementAt(frames.Count * 99 / 100);

    /// <param name="eventful">Gets each frame in which a unit is ordered, built, registered, killed or removed.</param>
    static List<Timing> Frames(int count, Action prepare, HashSet<int>? eventful = null)
    {
        var frames = new List<Timing>();
        for (int done = -WarmUpFrames; done < count; done++)
        {
            prepare();
            var before = Census();
            var timing = Timing.Once(static () => World.Update());
            if (done < 0) continue;
            frames.Add(timing);
            if (Census() != before) eventful?.Add(done);
        }

        return frames;
    }

    /// <summary>Ids only rise, so their sum tells when one unit has come and another gone.</summary>
    static (uint LastOrdered, int Queued, int Unborn, int Count, long SumOfIds, int Dying) Census()
    {
        var units = UnitManager.Instance;
        return (units.UnitCreateID, units.PendingRecords.Count, units.Unborn.Count(), units.Units.Count,
            units.Units.Keys.Sum(id => (long)id), Entities.Store<UnitDisappearComponent>().Count);
    }

    static Vector2 AboveGround(float column) => new(column, TileManager.groundHeightArray[(int)column] + 2);

    /// <summary>Of every kind that lives on land or in the air; those who chase are of the kinds that attack.</summary>
    void Populate(int count, int chasing)
    {
        var kinds = ConfigManager.Instance.CreatureDataMap.Values.Select(row => row.Id)
            .Where(id => Bestiary.Find(id) is { Liquid: not null }).ToArray();
        var hunters = Array.FindAll(kinds, id => Bestiary.Find(id)!.Attack is not null);
        for (int n = 0; chasers.Count < chasing; n++) chasers.Add(Add(hunters[n % hunters.Length], AboveGround(FirstColumn)));
        for (int n = 0; creatures.Count < count; n++)
            Add(kinds[n % kinds.Length], AboveGround(FirstColumn + random.NextInt(ColumnsOfTheHerd) - ColumnsOfTheHerd / 2));
    }

    Entity Add(int creatureId, Vector2 place)
    {
        uint unitId = UnitManager.Instance.CreateLocalCreature(place, default, (short)UnitManager.GetUnitKind(creatureId));
        KeepThemAngry();
        World.Update();
        World.Update();
        creatures.Add(UnitManager.Instance.GetEntity(unitId));
        return creatures[^1];
    }

    /// <summary>
    /// A player whom a creature has dragged away runs back; a leap would bring a new piece of land into view at once. A chaser
    /// that has lost him is set down near him again.
    /// </summary>
    void KeepTheChaseGoing()
    {
        float planned = FirstColumn + MathF.Abs(frame++ * ColumnsAFrame % (2 * RunColumns) - RunColumns);
        float here = Entities.Get<Position>(Player).Value.X;
        bool isOnHisRun = MathF.Abs(planned - here) < RunColumns;
        float column = isOnHisRun ? Scalar.MoveTowards(here, planned, 2 * ColumnsAFrame) : planned;
        Entities.PlaceUnit(Player, AboveGround(column) - Vector2.UnitY);
        KeepThemAngry();
        foreach (var chaser in chasers)
            if (World.GetSystem<CreatureScene>().Find(chaser) is { } me && me.DistanceTo(Player) > me.Row.AlarmRange)
                Entities.PlaceUnit(chaser, AboveGround(column + random.NextFloat(-8, 8)));
    }

    /// <summary>And everybody alive.</summary>
    void KeepThemAngry()
    {
        const float Plenty = 1_000_000;
        Entities.Get<PlayerInfomationComponent>(Player).hp = Plenty;
        var scene = World.GetSystem<CreatureScene>();
        foreach (var creature in creatures)
            if (scene.Find(creature) is { } me) me.Vitals.hp = Plenty;
        foreach (var chaser in chasers) scene.Find(chaser)?.MindOnly(Player, LastingThreat);
    }

    /// <summary>A bowl with a stepped bed, in the sky. Every step is a corner for the search.</summary>
    void FillLake()
    {
        foreach (var creature in Entities.Query().All<CreatureUnitComponent>().ToList())
            Entities.Add<UnitDestroyComponent>(creature);
        creatures.Clear();
        chasers.Clear();

        foreach (var cell in TileManager.Instance.Grid.Box(LakeRow - LakeDepth - 1, FirstColumn - 4, LakeDepth + 1,
            LakeWidth + 8))
        {
            int fromShore = Math.Min(cell.J - FirstColumn, FirstColumn + LakeWidth - 1 - cell.J);
            int depth = Math.Min(2 * fromShore, LakeDepth - cell.J % 3);
            if (LakeRow - cell.I <= depth) cell.WriteLiquids(byte.MaxValue, 0);
            else cell.Write(TileTypeConst.Stone, 0);
        }

        Entities.PlaceUnit(Player, new(FirstColumn - 2, LakeRow));
        int[] fish = [CreatureIDConst.PIRANHA, CreatureIDConst.DRAGONFISH, CreatureIDConst.GIANT_DRAGONFISH];
        for (int n = 0; n < Swimmers; n++) chasers.Add(Add(fish[n % fish.Length], new(FirstColumn + 5, LakeRow - 3)));
    }
}
