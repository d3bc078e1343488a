using Engine.Entities;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Resources;
using Thornveil;
using ThornveilBuffComponent;
using ThornveilCreatureComponent;
using ThornveilWorldSystem;

namespace Benchmarks;

/// <summary>
/// The whole game in each land, around a player who stands still and cannot die: three days for what they leave behind, and
/// a later one, by when every kind may come, for what he sees and feels of them. It takes minutes.
/// </summary>
sealed class WildlifeBench() : BenchGroup("wildlife")
{
    /// <summary>With fewer, creatures think slower than the world runs, and the game lowers its quality.</summary>
    const int FramesASecond = 32, FramesADay = (int)WorldTimeSystem.SecondsADay * FramesASecond;

    /// <summary>What a creature takes with its view, its bar and its lists; and what lists that still grow may add.</summary>
    const double MegabytesACreature = 0.03, MegabytesOfSlack = 0.3;

    const string TemplatePrefix = "PF_Creature_";
    const byte Flies = 1;

    /// <summary>Percent of the time, for a kind that was there long enough to tell.</summary>
    const double MaxStillInTheAir = 50, EnoughSeconds = 120, MaxConfined = 20, EnoughMinutes = 10;

    readonly HashSet<Entity> known = [];
    readonly List<Entity> wild = [];
    WildlifeStats stats = new();
    int births, birthsOnScreen, birthsOverCap, framesLived;

    static World World => World.Default!;
    static EntityManager Entities => World.Entities;

    public override void Run(Report report)
    {
        // In the savanna he stands beside a pond, in the jungle under hives.
        (string Name, int Column, int? Row)[] lands =
        [
            ("coast", 200, null), ("savanna", 379, null), ("jungle", 713, null), ("snow", 1000, null),
            ("cave", 500, 220), ("hell", 900, 90),
        ];
        foreach (var (name, column, row) in lands)
        {
            using var app = new ScratchApp();
            ScratchApp.EnterAsInPlay(name, seed: 1);
            var place = FloorNear(row ?? TileManager.groundHeightArray[column], column);
            Measure(report, name, place);
            MeasureLife(report, place);
        }
    }

    static Vector2 FloorNear(int row, int column) => TileManager.Instance.Grid.Box(row, column, 20, 200)
        .Where(cell => cell is { Below.IsFullBlock: true, IsFullBlock: false, Above.IsFullBlock: false, Water: 0, Lava: 0 })
        .MinBy(cell => Vector2.DistanceSquared(cell.Corner, new(column, row)))
        .Center;

    /// <param name="Others">Whatever else there is: the cells' pictures, the camera, the weather, requests under way.</param>
    readonly record struct Census(int Wild, int OfNests, int Templates, int WithCreatures, int Others)
    {
        public int All => Wild + OfNests + Templates + WithCreatures + Others;
    }

    void Measure(Report report, string land, Vector2 place)
    {
        known.Clear();
        births = 0;
        birthsOnScreen = 0;
        birthsOverCap = 0;
        var first = LiveADay(place);
        double firstMemory = Megabytes();
        var second = LiveADay(place);
        double secondMemory = Megabytes();
        var last = LiveADay(place);
        double lastMemory = Megabytes();

        report.AddAmount($"{land}: births, {wild.Count} alive at the end", births, "");
        report.AddAmount("  on the screen", birthsOnScreen, "", most: 0);
        report.AddAmount("  beyond their cap", birthsOverCap, "", most: 0);
        report.AddAmount($"  entities more than the {first.All} after the first day", last.All - first.All, "");
        report.AddAmount("    wild creatures", last.Wild - first.Wild, "");
        report.AddAmount("    creatures of nests", last.OfNests - first.OfNests, "", most: 0);
        report.AddAmount("    templates, one for each kind that has been born", last.Templates - first.Templates, "");
        report.AddAmount("    young shots and piles, effects on living units", last.WithCreatures - first.WithCreatures, "");
        report.AddAmount("    all others", last.Others - first.Others, "", most: 0);
        report.AddAmount($"  memory more than the {firstMemory:0} MB after the first day", lastMemory - firstMemory, "MB",
            most: MemoryAllowed(first, last));
        report.AddAmount("    since the second day", lastMemory - secondMemory, "MB", most: MemoryAllowed(second, last));
    }

    void MeasureLife(Report report, Vector2 place)
    {
        int lastToCome = ConfigManager.Instance.NatureCreateDataMap.Values.Max(kind => kind.CreateDayLimits.Max());
        World.GetSystem<WorldTimeSystem>().WorldTime += lastToCome * WorldTimeSystem.SecondsADay;
        stats = new();
        Live(FramesADay, place);

        report.AddAmount("  health that he lost to creatures on the last day", stats.Kinds.Values.Sum(kind => kind.Harm), "HP");
        foreach (var (id, kind) in stats.Kinds)
            if (kind.Harm > 0) report.AddAmount($"    {NameOf(id)}", kind.Harm, "HP");

        report.AddAmount("  kinds that lived near him, and how long they stood still", stats.Kinds.Count, "");
        foreach (var (id, kind) in stats.Kinds)
        {
            var row = ConfigManager.Instance.CreatureDataMap[id];
            double? most = row.MoveType == Flies && kind.Seconds >= EnoughSeconds ? MaxStillInTheAir : null;
            if (kind.Seconds > 0) report.AddAmount($"    {NameOf(id)}", 100 * kind.ShareStill, "%", most);
        }

        int minutes = stats.Kinds.Values.Sum(kind => kind.Minutes);
        report.AddAmount("  minutes that they were up, and how many within two tiles", minutes, "");
        foreach (var (id, kind) in stats.Kinds)
        {
            double? most = kind.Minutes >= EnoughMinutes ? MaxConfined : null;
            if (kind.Minutes > 0) report.AddAmount($"    {NameOf(id)}, {kind.Minutes} minutes", 100 * kind.ShareConfined, "%", most);
        }
    }

    internal static string NameOf(int creatureId) =>
        ConfigManager.Instance.CreatureDataMap[creatureId].PrefabUrl.Replace(TemplatePrefix, "");

    static double MemoryAllowed(Census before, Census after)
    {
        int moreCreatures = Math.Max(0, after.Wild + after.OfNests - before.Wild - before.OfNests);
        return Math.Round(MegabytesOfSlack + MegabytesACreature * moreCreatures, 2);
    }

    /// <summary>The game lets go of unused resources now and then by the wall clock; here, before every weighing.</summary>
    static double Megabytes()
    {
        Assets.UnloadUnused();
        return GC.GetTotalMemory(forceFullCollection: true) / 1e6;
    }

    /// <summary>The count of that frame of its last minute in which the fewest requests were under way.</summary>
    Census LiveADay(Vector2 place)
    {
        const int YoungFrames = 90 * FramesASecond, CountedFrames = 60 * FramesASecond;
        Live(FramesADay - YoungFrames, place);
        uint lastOldId = UnitManager.Instance.UnitCreateID;
        Live(YoungFrames - CountedFrames, place);

        List<Census> counts = [];
        for (int frame = 0; frame < CountedFrames; frame++)
        {
            Live(1, place);
            counts.Add(Count(lastOldId));
        }
        return counts.MinBy(count => count.Others);
    }

    /// <summary>An old shot or pile, and an effect that has outlived its unit, are among the others.</summary>
    Census Count(uint lastOldId)
    {
        var units = UnitManager.Instance;
        int ofNests = Entities.Store<CreatureNestTileComponent>().Count;
        int young = units.Units.Count(unit => unit.Key > lastOldId && !Entities.Has<CreatureUnitComponent>(unit.Value));
        int effects = Entities.Query().All<BuffEffectFollowEntityComponent>().ToList()
            .Count(effect => Entities.Exists(Entities.Get<BuffEffectFollowEntityComponent>(effect).unitEntity));
        var named = new Census(wild.Count, ofNests, units.CachedUnitPrefabCount, young + effects, Others: 0);
        return named with { Others = Entities.Count - Entities.Range.Count - named.All };
    }

    void Live(int frames, Vector2 place)
    {
        var player = UnitManager.Instance.GetLocalPlayer();
        var query = Entities.Query().All<NatureCreatureComponent>();
        for (int frame = 0; frame < frames; frame++)
        {
            WildlifeStats.Heal(player);
            Entities.PlaceUnit(player, place);
            App.Step(1.0 / FramesASecond);
            stats.NoteHarm(player);
            if (framesLived++ % FramesASecond == 0) stats.NoteMoves(player);
            query.CopyTo(wild);
            foreach (var creature in wild)
                if (known.Add(creature)) NoteBirth(creature);
        }
    }

    void NoteBirth(Entity creature)
    {
        int id = Entities.UnitIndex(creature);
        int kin = wild.Count(other => Entities.UnitIndex(other) == id);
        births++;
        var row = ConfigManager.Instance.NatureCreateDataMap[id];
        if (kin > row.MaxAt(CurrentWorld.Instance.WorldInfo.difficult)) birthsOverCap++;
        if (new Rect(default, Screen.Size).Contains(Camera.Main!.WorldToScreen(Entities.Get<Position>(creature).XY)))
            birthsOnScreen++;
    }
}
