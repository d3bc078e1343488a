using Engine.Entities;
using Engine.Hosting;
using Engine.Physics;
using Thornveil;
using Thornveil.WorldGeneration;
using ThornveilUnitComponent;
using ThornveilUnitSystem;

namespace Benchmarks;

/// <summary>Whole frames of a world in which only the unit systems run, on generated ground of the default size.</summary>
sealed class UnitsBench() : BenchGroup("units")
{
    const int Creatures = 300, Items = 200, Bullets = 50, Crowd = Creatures + Items + Bullets;

    /// <summary>One crowd lives on this many columns: some sixty units to a screen.</summary>
    const int ColumnsACrowd = 320, FirstColumn = 300;

    /// <summary>Until the runtime has optimised whatever moves a crowd, even on a busy machine.</summary>
    const int WarmUpFrames = 2400;

    const int CreaturesABlow = 30;
    const short StickingBullet = 55;

    readonly List<Entity> movers = [], fighters = [];
    XorShift32 random = new(1);

    static EntityManager Entities => World.Default!.Entities;

    public override void Run(Report report)
    {
        using var app = new ScratchApp();
        App.Quitting += () => MainManager.Instance?.Dispose();
        Measure(report, BuildWorld());
    }

    /// <summary>Other groups compare with it.</summary>
    public static Timing FrameOfOneCrowd()
    {
        using var app = new ScratchApp();
        App.Quitting += () => MainManager.Instance?.Dispose();
        return new UnitsBench().MeasureOneCrowd(BuildWorld());
    }

    public static World BuildWorld()
    {
        var ofUnits = World.SystemsOf(typeof(UnitManager).Assembly)
            .Where(type => type.Namespace == nameof(ThornveilUnitSystem) && type != typeof(ItemUnitClearSystem));
        var world = App.CreateDefaultWorld([.. ofUnits, typeof(MotionSystem), typeof(ContactSystem), typeof(RandomSystem)]);
        Startup.RegisterContent();
        MainManager.Init();
        TileManager.Instance.BuildGrid();
        new WorldGenerator(TileManager.Instance.Grid, 1).Finish();
        return world;
    }

    void Measure(Report report, World world)
    {
        var one = MeasureOneCrowd(world);
        var boxes = movers.Select(Entities.UnitBox).ToArray();
        var allPairs = report.Reference("comparing all 550 boxes with each other", Timing.Of(() => CountOverlaps(boxes)));
        report.Add("a frame of 300 creatures, 200 items, 50 bullets, 10 blows", one, allPairs, Budget.Milliseconds(1));

        foreach (int count in (int[])[2 * Crowd, 2000])
        {
            Populate(world, count);
            report.Add($"{count:N0} units, against {Crowd} (a straight line: {(float)count / Crowd:0.0})",
                Timing.Of(() => world.Update(), Stir), one, Budget.TimesTheReference(Math.Round(1.3 * count / Crowd, 1)));
        }
    }

    public Timing MeasureOneCrowd(World world)
    {
        Populate(world, Crowd);
        for (int frame = 0; frame < WarmUpFrames; frame++)
        {
            Stir();
            world.Update();
        }
        return Timing.Of(() => world.Update(), Stir);
    }

    /// <summary>Those from before start afresh too: in time they gather in the valleys, where each meets more of them.</summary>
    void Populate(World world, int count)
    {
        var units = UnitManager.Instance;
        var apple = UnitManager.GetDropItemInfo(ItemIDConst.ITEM_ID_Apple, 1);
        var shot = UnitManager.BuildCreatureBulletInfo(1, TargetType.All);
        for (int n = 0; n < count; n++)
        {
            var place = AboveGround(FirstColumn + n * ColumnsACrowd / Crowd);
            int turn = n * 7 % Crowd;
            if (n < movers.Count) Entities.PlaceUnit(movers[n], place);
            else if (turn < Creatures) units.CreateLocalCreature(place, default, (short)(n % 47));
            else if (turn < Creatures + Items) units.CreateLocalItem(place, apple);
            else units.CreateLocalBullet(StickingBullet, place, 0, shot, default, 0);
        }

        // Long enough for all to have landed, and for the piles to have stopped claiming.
        for (int frame = 0; frame < 90; frame++) world.Update();
        Entities.Query().All<UnitInitedComponent>().CopyTo(movers);
        Entities.Query().All<UnitBeAttackBufferData>().CopyTo(fighters);
        if (movers.Count < count - 2)
            throw new InvalidOperationException($"Only {movers.Count} of {count} units are left to measure.");
    }

    static Vector2 AboveGround(int column) => new(column, TileManager.groundHeightArray[column] + 3);

    /// <summary>Stands in for the controllers: keeps everybody moving near the ground, deals blows, and takes the hits.</summary>
    void Stir()
    {
        foreach (var unit in movers)
        {
            ref var velocity = ref Entities.Get<Velocity>(unit).Linear;
            if (velocity.X == 0 || random.NextInt(60) == 0) velocity = new(random.NextFloat(-6, 6), random.NextFloat(-6, 6));
        }

        for (int n = 0; n < fighters.Count; n++)
        {
            var fighter = fighters[n];
            var reach = Entities.UnitBox(fighters[n]).Grow(1);
            Entities.GetList<UnitBeAttackBufferData>(fighter).Clear();
            if (n % CreaturesABlow == 0)
                Entities.Add(fighter, new UnitAttackRectComponent { attackerEntity = fighter, attackRect = reach });
        }
    }

    static int CountOverlaps(Rect[] boxes)
    {
        int count = 0;
        for (int a = 0; a < boxes.Length; a++)
            for (int b = 0; b < a; b++)
                if (boxes[a].Overlaps(boxes[b])) count++;
        return count;
    }
}
