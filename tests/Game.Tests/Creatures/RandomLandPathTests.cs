using ThornveilCreatureComponent;
using ThornveilCreatureSystem;

namespace Thornveil.Tests;

/// <summary>
/// The fast searches against <see cref="PlainSearch"/>, on hills strewn with blocks. The land is wider than two words of the
/// obstacle map, and several searches share each pass, as they do in the game.
/// </summary>
public sealed class RandomLandPathTests() : CreatureStage(Width)
{
    const short Width = 150;
    const int WaterLevel = 24, Trials = 40;

    static readonly Vector2[] Bodies = [new(0.8f, 0.8f), new(1, 1), new(0.9f, 1.8f), new(1.4f, 1), new(2, 2), new(2.8f, 1.8f)];

    XorShift32 random = XorShift32.FromIndex(1);

    [Theory, InlineData(0, 0), InlineData(0.02f, 0), InlineData(0.08f, 0), InlineData(0, 3), InlineData(0.02f, 12)]
    public void WalkersTakeThePlainSearchsPaths(float strewn, int platforms)
    {
        BuildLand(strewn);
        for (; platforms > 0; platforms--)
            foreach (var cell in Grid.Box(random.NextInt(Floor, 24), random.NextInt(Width), 1, random.NextInt(1, 20)))
                if (!cell.IsFullBlock) Put(cell, Platform);
        var floors = Grid.Box(1, 2, 40, Width - 4).Where(cell => !cell.IsFullBlock && cell.Below.IsFloor).ToList();
        var search = new WalkingSearch();
        search.Refresh(Grid);
        var ways = new HashSet<CreatureMovingPathData.Way>();
        List<CreatureMovingPathData> path = [];
        for (int trial = 0; trial < Trials * 5; trial++)
        {
            var (start, end, size) = DrawTask(floors);
            var body = new Rect(start.J + random.NextFloat(-0.5f, 0.5f) - size.X / 2, start.I, size.X, size.Y);
            var walker = new CreatureData { JumpHeight = UpTo(4), JumpWidth = UpTo(5), DropHeight = UpTo(8) };
            bool mustGetBack = random.NextInt(2) == 0;

            search.Find(new(start.I, start.J), new(end.I, end.J), body, walker, mustGetBack, path);
            Assert.Equal(new PlainWalk(IsSolid, IsPlatform, start, end, body, walker, mustGetBack, Width).Find(), path);
            ways.UnionWith(path.Select(point => point.way));
        }

        Assert.Equal(4, ways.Count);
    }

    [Theory, InlineData(false, 0), InlineData(false, 0.05f), InlineData(true, 0), InlineData(true, 0.05f)]
    public void FlyersAndSwimmersTakeThePlainSearchsPaths(bool swims, float strewn)
    {
        BuildLand(strewn);
        bool IsInTheWay(int i, int j) => IsSolid(i, j) || (swims && i >= WaterLevel);
        var cells = Grid.Box(Floor, 2, WaterLevel, Width - 4).ToList();
        var search = swims ? FloatingSearch.ForSwimmers() : FloatingSearch.ForFlyers();
        search.Map.Refresh(Grid);
        int maxPoints = 0;
        List<CreatureMovingPathData> path = [];
        for (int trial = 0; trial < Trials; trial++)
        {
            var (start, end, size) = DrawTask(cells);
            search.Find(new(start.I, start.J), new(end.I, end.J), size, path);
            Assert.Equal(new PlainFlight(IsInTheWay, start, end, size, swims ? 1000 : 200).Find(), path);
            maxPoints = Math.Max(maxPoints, path.Count);
        }

        Assert.True(maxPoints >= 4, "No path went round a corner.");
    }

    static bool IsSolid(int i, int j) => Grid[i, j] is { Exists: false } or { IsFullBlock: true };

    static bool IsPlatform(int i, int j) => Grid[i, j].TileId == Platform;

    short UpTo(int most) => (short)random.NextInt(most + 1);

    ((int I, int J) Start, (int I, int J) End, Vector2 Size) DrawTask(List<Cell> cells)
    {
        var start = cells[random.NextInt(cells.Count)];
        var near = cells.FindAll(cell => Math.Abs(cell.J - start.J) < 45);
        var end = near[random.NextInt(near.Count)];
        return ((start.I, start.J), (end.I, end.J), Bodies[random.NextInt(Bodies.Length)]);
    }

    void BuildLand(float strewn)
    {
        for (int j = 0, ground = 12; j < Width; j++)
        {
            if (random.NextInt(4) == 0) ground = Math.Clamp(ground + random.NextInt(-3, 4), Floor, 20);
            bool isPit = j % 19 < 2;
            foreach (var cell in Grid.Box(Floor, j, Grid.Height - Floor, 1))
                if ((cell.I < ground && !isPit) || random.NextFloat() < strewn) Put(cell, Stone);
                else if (cell.I < WaterLevel) cell.WriteLiquids(byte.MaxValue, 0);
        }
    }
}
