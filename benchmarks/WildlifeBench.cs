using Engine.Entities;
using Engine.Graphics;
using Engine.Hosting;
using Thornveil;
using ThornveilCreatureComponent;
using ThornveilCreatureSystem;
using ThornveilPlayerComponent;
using ThornveilWorldSystem;

namespace Benchmarks;

/// <summary>
/// Three days of the whole game in each land, around a player who stands still and cannot die. It takes minutes.
/// </summary>
sealed class WildlifeBench() : BenchGroup("wildlife")
{
    /// <summary>With fewer, creatures think slower than the world runs, and the game lowers its quality.</summary>
    const int FramesASecond = 30, FramesADay = (int)WorldTimeSystem.SecondsADay * FramesASecond;

    readonly HashSet<Entity> known = [];
    readonly List<Entity> wild = [];
    int births, birthsOnScreen, birthsOverCap;

    static World World => World.Default!;
    static EntityManager Entities => World.Entities;

    public override void Run(Report report)
    {
        (string Name, int Column, int? Row)[] lands =
        [
            ("coast", 200, null), ("savanna", 450, null), ("jungle", 760, null), ("snow", 1000, null),
            ("cave", 500, 220), ("hell", 900, 90),
        ];
        foreach (var (name, column, row) in lands)
        {
            using var app = new ScratchApp();
            Startup.Launch();
            QuickStart.NewWorld(name, seed: 1);
            while (!QuickStart.IsPlaying) App.Step();
            Measure(report, name, FloorNear(row ?? TileManager.groundHeightArray[column], column));
        }
    }

    static Vector2 FloorNear(int row, int column) => TileManager.Instance.Grid.Box(row, column, 20, 200)
        .First(cell => cell is { Below.IsFullBlock: true, IsFullBlock: false, Above.IsFullBlock: false, Water: 0, Lava: 0 })
        .Center;

    /// <summary>A new world's hives are a day old before their bees come out, so those are counted apart.</summary>
    static (int Entities, int OfNests, double Megabytes) Weigh() => (
        Entities.Count - Entities.Range.Count,
        Entities.Query().All<CreatureNestTileComponent>().Count,
        GC.GetTotalMemory(forceFullCollection: true) / 1e6);

    void Measure(Report report, string land, Vector2 place)
    {
        known.Clear();
        births = 0;
        birthsOnScreen = 0;
        birthsOverCap = 0;
        Live(days: 1, place);
        var first = Weigh();
        Live(days: 2, place);
        var last = Weigh();

        report.AddAmount($"{land}: births, {wild.Count} alive at the end", births, "");
        report.AddAmount("  on the screen", birthsOnScreen, "", most: 0);
        report.AddAmount("  beyond their cap", birthsOverCap, "", most: 0);
        report.AddAmount($"  entities more than the {first.Entities} after the first day", last.Entities - first.Entities, "");
        report.AddAmount("    of these, creatures of nests", last.OfNests - first.OfNests, "");
        report.AddAmount($"  memory more than the {first.Megabytes:0} MB then", last.Megabytes - first.Megabytes, "MB");
    }

    void Live(int days, Vector2 place)
    {
        var player = UnitManager.Instance.GetLocalPlayer();
        var query = Entities.Query().All<NatureCreatureComponent>();
        for (int frame = 0; frame < days * FramesADay; frame++)
        {
            Entities.Get<PlayerInfomationComponent>(player).hp = 1_000_000;
            Entities.PlaceUnit(player, place);
            App.Step(1.0 / FramesASecond);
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
        if (kin > ConfigManager.Instance.NatureCreateDataMap[id].MaxCreateNum) birthsOverCap++;
        if (new Rect(default, Screen.Size).Contains(Camera.Main!.WorldToScreen(Entities.Get<Position>(creature).XY)))
            birthsOnScreen++;
    }
}
