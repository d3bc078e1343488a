using Engine.Entities;
using Engine.Hosting;
using Thornveil;
using ThornveilTileComponent;
using ThornveilTileSystem;

namespace Benchmarks;

/// <summary>Whole frames of a world of standard size that has the tile systems and no others.</summary>
sealed class TilesBench() : BenchGroup("tiles")
{
    const int GroundRow = 256, LakeWidth = 200, LakeDepth = 60, BasinWidth = 260, MaxLakeFrames = 500_000;

    static TileManager Tiles => TileManager.Instance;

    long sink;

    public override void Run(Report report)
    {
        using var app = new ScratchApp();
        var systems = World.SystemsOf(typeof(TileSystem).Assembly).Where(type => type.Namespace == nameof(ThornveilTileSystem));
        var world = App.CreateDefaultWorld([typeof(RandomSystem), .. systems]);
        MainManager.Init();

        Tiles.BuildGrid();
        var walk = report.Reference("one plain loop over the tile types of all cells", Timing.Of(Walk));
        report.Add("building the grid of 1,310,720 cells", Timing.Of(Tiles.BuildGrid, GC.Collect), walk,
            Budget.Milliseconds(100));

        LayGround();
        var idle = Budget.Milliseconds(0.1).WithoutAllocation;
        report.Add("an idle frame on a living meadow", MeanFrame(world), walk, idle);
        report.Add("1,024 changed cells, all three frames of the change", ChangeCells(world), walk, Budget.Milliseconds(2));

        // The first lake warms the code up.
        BreakDam(world, firstColumn: 100);
        var flowing = BreakDam(world, firstColumn: 1000);
        var busiestSecond = flowing.Chunk(60).Select(Timing.Median).MaxBy(second => second.Seconds);
        report.Add("a frame in the busiest second of a bursting lake, 200 × 60", busiestSecond, walk, Budget.Milliseconds(2));
        report.Add($"a frame of the {flowing.Count:N0} until it rests", Timing.Median(flowing), walk, Budget.Milliseconds(2));
        report.Add("a frame once it rests", MeanFrame(world), walk, idle);

        MainManager.Instance!.Dispose();
    }

    /// <summary>Over a whole second, because some systems work only every few frames.</summary>
    static Timing MeanFrame(World world)
    {
        const int Frames = 60;
        var second = Timing.Of(() =>
        {
            for (int frame = 0; frame < Frames; frame++) world.Update();
        });
        return new(second.Seconds / Frames, second.Bytes / Frames);
    }

    void Walk()
    {
        long sum = 0;
        foreach (var tile in Tiles.Grid.Types) sum += tile.type;
        sink += sum;
    }

    /// <summary>Stone under a meadow, all of it still creeping, with a sapling every few steps.</summary>
    static void LayGround()
    {
        foreach (var cell in Tiles.Grid.Box(0, 0, Tiles.Height, Tiles.Width))
        {
            if (cell.I < GroundRow - 1) cell.Write(TileTypeConst.Stone, TurfGrowthRules.StateNormal);
            if (cell.I == GroundRow - 1) cell.Write(TileTypeConst.Mud, TurfGrowthRules.StateTurf);
            if (cell.I == GroundRow && cell.J > 1500 && cell.J % 4 == 0)
                cell.Write(TileTypeConst.Tree, TileStateConst.APPLE_TREE_SAPLING);
            cell.Initialize();
        }
    }

    static Timing ChangeCells(World world)
    {
        short type = TileTypeConst.Stone;
        return Timing.Of(() =>
        {
            type = type == TileTypeConst.Stone ? TileTypeConst.Mud : TileTypeConst.Stone;
            foreach (var cell in Tiles.Grid.Box(100, 2000, 32, 32)) cell.RequestChange(type, 0);
            for (int frame = 0; frame < 3; frame++) world.Update();
        });
    }

    /// <summary>Fills a cave behind a dam, takes the dam away, and times each frame until the water is still.</summary>
    static List<Timing> BreakDam(World world, int firstColumn)
    {
        const int Floor = 100;
        foreach (var cell in Tiles.Grid.Box(Floor, firstColumn, LakeDepth, BasinWidth))
        {
            if (cell.J != firstColumn + LakeWidth) cell.Write(TileTypeConst.Empty, 0);
            if (cell.J < firstColumn + LakeWidth) cell.WriteLiquids(water: byte.MaxValue, lava: 0);
        }

        foreach (var cell in Tiles.Grid.Box(Floor, firstColumn + LakeWidth, LakeDepth, 1))
            cell.RequestChange(TileTypeConst.Empty, 0);
        for (int frame = 0; frame < 3; frame++) world.Update();

        List<Timing> frames = [];
        var flowing = world.Entities.Store<LiquidActiveComponent>();
        while (flowing.Count > 0 && frames.Count < MaxLakeFrames) frames.Add(Timing.Once(() => world.Update()));
        return flowing.Count == 0 ? frames : throw new InvalidOperationException("The lake does not come to rest.");
    }
}
