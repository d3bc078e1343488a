using Engine.Entities;
using Engine.Graphics;
using ThornveilRenderCameraSystem;

namespace Thornveil.Tests;

public class LiquidPictureTests : PictureWorld
{
    const int Crate = 190005;

    /// <summary>A column that stands on stone; -1 is more stone. The answer is for its lowest cell.</summary>
    [Theory]
    [InlineData(false, 255, 0, 1f, true)]
    [InlineData(false, 51, 0, 0.2f, true)]
    [InlineData(false, 255, 60, 1.235f, true)]
    [InlineData(false, 255, 200, 1f, false)]
    [InlineData(false, 255, -1, 1f, false)]
    [InlineData(true, 255, 255, 1f, false)]
    [InlineData(true, 60, 60, 1f, false)]
    [InlineData(true, 51, 0, 0.36f, true)]
    public void ACellsLiquidEndsInACrestOrReachesWhatLiesAbove(bool isLava, byte volume, int above, float top, bool hasSurface)
    {
        var cell = Put(10, 10, Stone).Above;
        void Fill(Cell one, byte amount) => one.WriteLiquids(isLava ? default : amount, isLava ? amount : default);
        Fill(cell, volume);
        if (above < 0) Put(cell.I + 1, cell.J, Stone);
        else Fill(cell.Above, (byte)above);

        var shape = (isLava ? LiquidShape.OfLava(cell) : LiquidShape.OfWater(cell))!.Value;
        Assert.Equal((top, hasSurface), (MathF.Round(shape.Top, 3), shape.HasSurface));
        if (top > 1) Assert.Null(LiquidShape.OfWater(cell.Above));
    }

    /// <summary>A shallow lake with a pit in its bed, above which hangs a block as wide as the pit.</summary>
    [Fact]
    public void WhatLiesUnderABlockIsAsDeepAsTheLakeAroundIt()
    {
        foreach (var cell in Grid.Box(46, 94, 6, 13))
            if (cell.J is 94 or 106 || cell.I == 46 || (cell.I < 49 && cell.J is < 99 or > 101)) Put(cell.I, cell.J, Stone);
            else cell.WriteLiquids(water: byte.MaxValue, lava: 0);
        foreach (var cell in Grid.Box(50, 99, 1, 3)) Put(cell.I, cell.J, Stone);
        LookAt(100, 50);

        var drawn = World.GetSystem<LiquidRenderSystem>().Water.Mesh.Vertices.ToArray();
        var inThePit = drawn.Where(one => one.Position == new Vector2(100, 48));
        Assert.All(inThePit, one => Assert.Equal(4, one.Depth));
        Assert.NotEmpty(inThePit);
    }

    [Fact]
    public void WaterThatRunsOverALedgeIsOneUnbrokenStreamWithFewWaves()
    {
        var (floor, ledge, postAcross) = (Grid.Box(45, 90, 1, 21), Grid.Box(54, 90, 1, 10), Grid.Box(46, 101, 6, 1));
        foreach (var cell in floor.Concat(ledge).Concat(postAcross)) Put(cell.I, cell.J, Stone);
        LookAt(100, 50);
        foreach (var cell in Grid.Box(55, 92, 3, 8)) cell.Pour(LiquidKind.Water, 255);
        Frames(30);

        var fall = new LiquidFall(LiquidKind.Water);
        Rect[] streams = [.. Grid.Box(45, 100, 12, 1).Select(fall.StreamIn).OfType<Rect>()];
        Assert.All(Grid.Box(49, 100, 5, 1), cell => Assert.Single(streams, one => one.Contains(new(100.05f, cell.Center.Y))));
        var drawn = World.GetSystem<LiquidRenderSystem>().Water.Mesh.Vertices.ToArray();
        Assert.Contains(drawn, one => one.Position.Y is > 49 and < 53);
        Assert.InRange(World.GetSystem<LiquidWaveUpdateSystem>().Waves.Length, 1, 40);
    }

    /// <summary>It falls down a cliff into a basin, and clings to the cliff all the way while the basin fills.</summary>
    [Theory, InlineData(LiquidKind.Water), InlineData(LiquidKind.Lava)]
    public void AFallIsNotTornAboveThePoolThatItFills(LiquidKind liquid)
    {
        foreach (var cell in Grid.Box(45, 90, 12, 16))
            if (cell.I == 45 || cell.J is 90 or 105 || (cell.J < 100 && cell.I < 55)) Put(cell.I, cell.J, Stone);
        LookAt(100, 50);

        var fall = new LiquidFall(liquid);
        int seen = 0;
        for (int frame = 0; frame < 600; frame++)
        {
            if (frame % 10 == 0) Grid[55, 92].Pour(liquid, 255);
            Frames(1);
            Rect[] streams = [.. Grid.Box(46, 100, 9, 1).Select(fall.StreamIn).OfType<Rect>()];
            Assert.All(streams, stream => Assert.True(stream.Contains(new(100.05f, stream.Center.Y)), $"frame {frame}: {stream}"));
            seen += streams.Length;
        }
        Assert.True(seen > 100);
    }

    [Fact]
    public void LavaIsNotSeenToFallThroughWater()
    {
        var fall = new LiquidFall(LiquidKind.Lava);
        Grid[49, 100].WriteLiquids(water: byte.MaxValue, lava: 0);
        Grid[50, 100].Pour(LiquidKind.Lava, 20);
        Assert.Null(fall.StreamIn(Grid[50, 100]));
        Grid[51, 100].Pour(LiquidKind.Lava, 20);
        Assert.Equal(49.7f, fall.StreamIn(Grid[50, 100])!.Value.Bottom, 1e-3f);
    }

    [Theory]
    [InlineData(1), InlineData(2), InlineData(3)]
    public void APoolThatRunsOutThroughItsBedShowsNoGap(int width)
    {
        foreach (var cell in Grid.Box(50, 90, 10, 21))
            if (cell.J is 90 or 110 || cell.I == 50) Put(cell.I, cell.J, Stone);
            else cell.WriteLiquids(water: 0, lava: byte.MaxValue);
        LookAt(100, 50);
        foreach (var cell in Grid.Box(50, 100, 1, width)) Tiles.DigTile(cell.I, cell.J);

        for (int frame = 0; frame < 30; frame++)
        {
            Frames(1);
            var quads = World.GetSystem<LiquidRenderSystem>().Lava.Mesh.Vertices.ToArray().Chunk(4)
                .Select(corners => Rect.FromCorners(corners[0].Position, corners[2].Position)).ToList();
            for (float x = 100.05f; x < 100 + width; x += 0.1f)
                Assert.Single(quads, quad => quad.Contains(new(x, 51.5f)));
        }
    }

    [Fact]
    public void TheSurfaceOfRunningWaterHasNoSteps()
    {
        byte[] levels = [250, 200, 120, 30];
        for (int j = 100; j < 104; j++)
        {
            Put(49, j, Stone);
            Grid[50, j].WriteLiquids(levels[j - 100], lava: 0);
        }
        LookAt(100, 50, frames: 3);

        var crest = World.GetSystem<LiquidRenderSystem>().Water.Mesh.Vertices.ToArray().Where(one => one.BelowCrest == 0);
        var atJoints = crest.Select(one => one.Position).Where(at => at.X is 101 or 102 or 103).GroupBy(at => at.X).ToList();
        Assert.Equal(3, atJoints.Count);
        Assert.All(atJoints, joint => Assert.Single(joint.Select(at => MathF.Round(at.Y, 3)).Distinct()));
    }

    [Fact]
    public void ASplashMovesItsOwnSideOfAPillarAndDiesAway()
    {
        foreach (var cell in Grid.Box(49, 90, 2, 21))
            if (cell.I == 49 || cell.J is 90 or 102 or 110) Put(cell.I, cell.J, Stone);
            else cell.WriteLiquids(water: 255, lava: 0);
        LookAt(100, 50);
        float[] Moved() =>
            [.. World.GetSystem<LiquidRenderSystem>().Water.Mesh.Vertices.ToArray().Where(one => one.Position.Y is not (50 or 51))
                .Select(one => one.Position.X)];
        Assert.Empty(Moved());

        World.GetSystem<LiquidWaveUpdateSystem>().Splash(new(100.5f, 50), 0.2f);
        Frames(2);
        Assert.InRange(Moved().Min(), 94, 95);
        Assert.Equal(102, Moved().Max());

        Frames(120);
        Assert.Empty(Moved());
    }

    /// <summary>The picture of a tile comes some frames after it, and a pause may come in between.</summary>
    [Theory]
    [InlineData(LiquidKind.Water, Stone), InlineData(LiquidKind.Water, Crate), InlineData(LiquidKind.Water, Crate, true)]
    [InlineData(LiquidKind.Lava, Stone), InlineData(LiquidKind.Lava, Crate), InlineData(LiquidKind.Lava, Crate, true)]
    public void ALiquidIsSeenWhereverNoBlockIs(LiquidKind liquid, int tile, bool hasPauses = false)
    {
        foreach (var side in Grid.Box(49, 98, 2, 5))
            if (side.I == 49 || side.J is 98 or 102) Put(side.I, side.J, Stone);
            else if (liquid == LiquidKind.Water) side.WriteLiquids(water: byte.MaxValue, lava: 0);
            else side.WriteLiquids(water: 0, lava: byte.MaxValue);
        LookAt(100, 50);

        var cell = Grid[50, 100];
        foreach (int next in (int[])[tile, 0])
        {
            cell.RequestChange(ConfigManager.GetTileTypeById(next), ConfigManager.GetTileStateById(next));
            for (int frame = 0; frame < 10; frame++)
            {
                World.GetSystem<SimulationGroup>().Enabled = !hasPauses || frame % 2 == 0;
                Frames(1);
                var drawn = World.GetSystem<LiquidRenderSystem>();
                var quads = (liquid == LiquidKind.Water ? drawn.Water : drawn.Lava).Mesh.Vertices.ToArray().Chunk(4);
                bool isWet = quads.Any(quad => Rect.FromCorners(quad[0].Position, quad[2].Position).Contains(new(100.5f, 50.1f)));
                bool isBlock = PiecesOf(cell).Any(piece => piece.Stratum == Stratum.Body);
                Assert.True(isWet != isBlock, $"{next} in frame {frame}");
            }
        }
    }

    [Fact]
    public void APauseTakesNothingOutOfThePicture()
    {
        foreach (var cell in Grid.Box(49, 90, 2, 21))
            if (cell.I == 49 || cell.J is 90 or 100 or 110) Put(cell.I, cell.J, Stone);
            else cell.WriteLiquids(water: cell.J < 100 ? byte.MaxValue : default, lava: cell.J > 100 ? byte.MaxValue : default);
        LookAt(100, 50);
        int drawn = DrawList.Count;

        World.GetSystem<SimulationGroup>().Enabled = false;
        Frames(2);
        Assert.Equal(drawn, DrawList.Count);

        Tiles.DestroyGrid();
        Frames(2);
        Assert.True(DrawList.Count < drawn, "What was there of a world goes with it.");
    }
}
