using ThornveilTileComponent;

namespace Thornveil.Tests;

public sealed class LiquidTests
{
    static int Flowing(TileWorld world) => world.Entities.Store<LiquidActiveComponent>().Count;

    static int WaterIn(Cell cell) => cell.Water + cell.GetOrDefault<LiquidWaterAddBufferData>().volume;

    static int LavaIn(Cell cell) => cell.Lava + cell.GetOrDefault<LiquidLavaAddBufferData>().volume;

    [Theory]
    [InlineData(20, 30, 0, 30, 0, false)]
    [InlineData(24, 24, 0, 24, 0, false)]
    [InlineData(30, 20, 30, 0, 0, false)]
    [InlineData(100, 40, 0, 0, 60, true)]
    [InlineData(26, 25, 0, 0, 0, true)]
    public void WaterAndLavaInOneCell(byte water, byte lava, int waterLeft, int lavaLeft, int waterAbove, bool turnsToStone)
    {
        using var world = new TileWorld().Paint(".#");
        var cell = world[0, 0];
        cell.WriteLiquids(water, lava);
        Frames();
        Assert.Equal((waterLeft, lavaLeft, waterAbove, turnsToStone),
            (cell.Water, cell.Lava, WaterIn(cell.Above), cell.IsChanging));
    }

    [Theory]
    [InlineData(10, 50, 0, 50)]
    [InlineData(100, 50, 50, 0)]
    [InlineData(100, 150, 100, 0)]
    public void WaterFallsOnLava(byte water, byte lava, int waterLeft, int lavaLeft)
    {
        using var world = new TileWorld().Paint(".#", ".#");
        world[1, 0].WriteLiquids(water, 0);
        world[0, 0].WriteLiquids(0, lava);
        Frames();
        Assert.Equal((waterLeft, lavaLeft), (WaterIn(world[1, 0]), LavaIn(world[0, 0])));
        Frames(2);
        Assert.Equal(lavaLeft == 0 ? TileIds.Obsidian : 0, world[0, 0].TileId);
    }

    [Theory]
    [InlineData(100, 50, "~O#", 50)]
    [InlineData(100, 150, "O^#", 50)]
    public void SideBySideTheLesserTurnsToStone(byte water, byte lava, string outcome, int left)
    {
        using var world = new TileWorld().Paint("..#");
        world[0, 0].WriteLiquids(water, 0);
        world[0, 1].WriteLiquids(0, lava);
        Frames();
        Assert.Equal(left, world[0, 0].Water + world[0, 1].Lava);
        Frames(10);
        Assert.Equal([outcome], world.Picture(1, 3));
    }

    [Theory]
    [InlineData(0, 10, 3, 4, 3)]
    [InlineData(9, 10, 9, 4, 6)]
    [InlineData(9, 9, 9, 5, 4)]
    public void WaterLevelsWithItsNeighbours(byte left, byte middle, int newLeft, int newMiddle, int newRight)
    {
        using var world = new TileWorld().Paint("...#");
        world[0, 0].WriteLiquids(left, 0);
        world[0, 1].WriteLiquids(middle, 0);
        Frames();
        Assert.Equal([newLeft, newMiddle, newRight], world.Grid.Box(0, 0, 1, 3).Select(WaterIn));
    }

    [Fact]
    public void FallingIntoWaterSplashes()
    {
        using var world = new TileWorld().Paint(".#", ".#", ".#");
        List<(Vector2, float)> splashes = [];
        world.World.GetSystem<ThornveilTileSystem.LiquidWaterUpdateSystem>().Splashed += (at, height) =>
            splashes.Add((at, height));
        world[2, 0].WriteLiquids(200, 0);
        world[0, 0].WriteLiquids(100, 0);
        Frames(5);
        Assert.Equal([(new Vector2(0.5f, 0), 0.2f * 200 / 255)], splashes);
        Assert.Equal((255, 45), (world[0, 0].Water, world[1, 0].Water));
    }

    [Fact]
    public void WhatDoesNotFitWaitsAsleep()
    {
        using var world = new TileWorld().Paint(".#");
        world[0, 0].WriteLiquids(200, 0);
        world.Tiles.PlaceLiquid(0, 0, LiquidTypeConst.Water, 100);
        Frames(3);
        Assert.Equal((255, 300, 0), (world[0, 0].Water, WaterIn(world[0, 0]), Flowing(world)));
    }

    [Fact]
    public void ABucketScoopsWaterThatHasFlowed()
    {
        using var world = new TileWorld().Paint("~#", ".#");
        Frames();
        Assert.Equal(LiquidKind.None, world.Tiles.RemoveLiquid(0, 0));
        Frames(3);
        Assert.Equal(LiquidKind.Water, world.Tiles.RemoveLiquid(0, 0));
        Assert.Equal(LiquidKind.None, world.Tiles.RemoveLiquid(0, 0));
        Frames();
        Assert.Equal(0, WaterIn(world[0, 0]));
    }

    [Fact]
    public void AColumnOfWaterSpreadsAlikeToBothSides()
    {
        using var world = new TileWorld(32, 41);
        foreach (var cell in world.Grid.Box(0, 20, 30, 1)) cell.WriteLiquids(255, 0);
        Frames(40);
        int left = world.Grid.Box(0, 0, 32, 20).Sum(WaterIn), right = world.Grid.Box(0, 21, 32, 20).Sum(WaterIn);
        Assert.InRange(left, 2000, 4000);
        Assert.InRange(right, left * 0.98, left * 1.02);
    }

    [Fact]
    public void WhereThereIsRoomForOneTheTwoSidesTakeTurns()
    {
        using var world = new TileWorld().Paint("#...###...#", "##.#####.##");
        Assert.Equal(0, LeadOfTheLeft(world[1, 2]) + LeadOfTheLeft(world[1, 8]));

        // What wells up from below leaves too little space for both neighbours.
        int LeadOfTheLeft(Cell gap)
        {
            gap.Below.WriteLiquids(water: 255, lava: 55);
            foreach (var side in new[] { gap.Left, gap.Right }) side.WriteLiquids(255, 0);
            foreach (var cell in new[] { gap.Below, gap.Left, gap.Right }) cell.WakeLiquid();
            Frames();
            Assert.NotEqual(gap.Left.Water, gap.Right.Water);
            return gap.Left.Water - gap.Right.Water;
        }
    }

    [Fact]
    public void ALakeThatBurstsItsDamComesToRestWithItsVolume()
    {
        const int Volume = 200 * 60 * 255;
        using var world = new TileWorld(64, 240);
        foreach (var cell in world.Grid.Box(0, 0, 60, 200)) cell.WriteLiquids(255, 0);
        foreach (var cell in world.Grid.Box(0, 200, 60, 1)) world.Put(cell.I, cell.J, Brick);
        Frames();
        Assert.Equal(0, Flowing(world));

        foreach (var cell in world.Grid.Box(0, 200, 60, 1)) world.Tiles.DigTile(cell.I, cell.J);
        Frames(4);

        // The only loss is the rule's: a single unit, left in a cell or sent to a dry one, dries up.
        var held = world.Entities.Column<LiquidWaterComponent>();
        var poured = world.Entities.Column<LiquidWaterAddBufferData>();
        int frames = 0;
        for (int volume = Volume; Flowing(world) > 0; Assert.True(++frames < 100_000))
        {
            int before = volume, stepped = Flowing(world);
            Frames();
            volume = 0;
            for (int k = 0; k < held.Length; k++) volume += held[k].volume + poured[k].volume;
            if (frames > 0) Assert.InRange(before - volume, 0, stepped);
        }

        Assert.InRange(held.Sum(cell => cell.volume), Volume * 0.975, Volume);
        Assert.All(world.Grid.Box(0, 0, 48, 240), cell => Assert.Equal(255, WaterIn(cell)));
        Assert.All(world.Grid.Box(51, 0, 13, 240), cell => Assert.Equal(0, WaterIn(cell)));
    }
}
