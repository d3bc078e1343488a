using ThornveilTileComponent;
using static Thornveil.Tests.TileWorld;

namespace Thornveil.Tests;

public sealed class ChangeTests : IDisposable
{
    readonly TileWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void ADigChangesTheCellAfterTwoFramesAndWakesItsNeighboursAfterThree()
    {
        world.Paint(
            "#s##",
            "=#~#",
            "####");
        Frames(4);
        var dug = world[1, 1];
        var sand = world[2, 1];
        var water = world[1, 2];
        var platform = world[1, 0];

        // What each frame finds when its simulation begins.
        List<string> frames = [];
        world.Tiles.DigTile(1, 1);
        for (int frame = 0; frame < 4; frame++)
        {
            world.World.GetSystem<Engine.Entities.EndOfInitializationCommands>().CreateBuffer().Call(_ => frames.Add(Describe()));
            Frames();
        }

        Assert.Equal(["brick asked", "brick changing dropped", "air event dropped", "air dropped sand water platform"], frames);

        string Describe() => string.Join(' ', new (bool Holds, string Word)[]
        {
            (true, dug.IsEmpty ? "air" : "brick"), (dug.Has<TileDigComponent>(), "asked"), (dug.IsChanging, "changing"),
            (dug.GetOrDefault<TileChangeEventComponent>() == new TileChangeEventComponent(Brick, 0), "event"),
            (world.Entities.Store<ThornveilUnitComponent.UnitCreateComponent>().Count == 1, "dropped"),
            (sand.Has<TileDropActiveComponent>(), "sand"), (water.Has<LiquidActiveComponent>(), "water"),
            (platform.Has<TileShapeInitingComponent>(), "platform"),
        }.Where(fact => fact.Holds).Select(fact => fact.Word));
    }

    [Theory]
    [InlineData(TileTypeConst.Stone, 200, 20000)]
    [InlineData(99, 0, Brick)]
    public void ATileThatTheTableLacksFallsBack(short type, byte state, int expected)
    {
        world.Put(0, 0, Brick).RequestChange(type, state);
        Frames(2);
        Assert.Equal(expected, world[0, 0].TileId);
    }

    [Fact]
    public void OfTwoEditsInFramesRunningTheLaterHolds()
    {
        world.Tiles.SetTile(5, 5, TileTypeConst.Sign, 0);
        Frames();
        world.Tiles.SetTile(5, 5, TileTypeConst.NormalBlock, 0);
        Frames(3);
        Assert.Equal(Brick, world[5, 5].TileId);
        Assert.False(world[5, 5].Has<HaveGameObject>());
    }

    [Fact]
    public void ACellTakesTileAfterTileAndWallAfterWallThoughNobodyDrawsIt()
    {
        TileManager.groundHeightArray[3] = 10;
        for (int round = 0; round < 2; round++)
        {
            Assert.True(world.Tiles.PlaceTile(3, 3, Brick) && world.Tiles.PlaceWall(3, 3, WoodenWall));
            Frames(3);
            Assert.Equal((Brick, WoodenWall), (world[3, 3].TileId, world[3, 3].WallId));
            Assert.False(world.Tiles.CanPlaceWall(3, 3));

            // Twice, as two players might: each drops once all the same.
            for (int frame = 0; frame < 2; frame++)
            {
                world.Tiles.DigTile(3, 3);
                world.Tiles.DigWall(3, 3);
                Frames();
            }
            Frames();
            Assert.Equal([(Brick, 1), (WoodenWall, 1)], world.TakeDrops());
            Assert.Equal((0, WallTypeConst.NatureStone), (world[3, 3].TileId, world[3, 3].WallType));
        }
    }

    [Fact]
    public void SandFallsACellEverySecondFrameAndCrushesATorch()
    {
        world.Paint("s", ".", ".", "i", "#");
        Frames(7);
        Assert.Equal([".", ".", "s", "i", "#"], world.Picture(5, 1));
        Frames();
        Assert.Equal([".", ".", ".", "s", "#"], world.Picture(5, 1));
        Assert.Empty(world.TakeDrops());
    }

    [Fact]
    public void WhatOnlyFallingSandHeldIsDugAndWhatHasAnotherHoldStays()
    {
        world.Paint("is.", ".si", ".##", ".#.", "###");
        world.Put(5, 1, TileIds.Waterweed);
        world.Put(6, 1, TileIds.Waterweed);
        world.Tiles.DigTile(2, 1);
        world.Tiles.DigTile(1, 1);
        Frames(30);

        Assert.Equal(["...", "...", "...", "..i", ".s#", ".s.", "###"], world.Picture(7, 3));
        Assert.Contains((Torch, 1), world.TakeDrops());
    }

    [Theory]
    [InlineData(true, "sand")]
    [InlineData(true, "obsidian")]
    [InlineData(false, "sand")]
    [InlineData(false, "obsidian")]
    public void TheGateIsSparedAndAGuestLeavesAllCrushingToTheHost(bool isGate, string crusher)
    {
        int tileId = isGate ? ConfigManager.GetTileIdByTypeAndState(TileTypeConst.FortressChamberGate, 0) : TileWorld.Cabinet;
        var victim = world.Put(0, 8, tileId);
        if (!isGate) world.Store(victim, (Brick, 7));
        if (!isGate) Network.NetGameManager.Role = Network.NetRole.Joined;

        if (crusher == "sand") world.Put(20, 8, TileIds.Sand);
        else victim.WriteLiquids(water: 200, lava: 200);
        victim.WakeLiquid();
        Frames(80);

        Assert.Equal(tileId, victim.TileId);
        Assert.Empty(world.TakeDrops());
    }

    [Fact]
    public void SandBreaksACabinetOpenInsteadOfBuryingHalfOfIt()
    {
        world.Paint(".s", "..", "..", "##");
        world.Store(world.Put(1, 0, Cabinet), (7, 30));
        Frames(20);
        Assert.Equal(["..", "..", ".s", "##"], world.Picture(4, 2));
        Assert.Equal([(7, 30), (Cabinet, 1)], world.TakeDrops());
    }

    [Theory]
    [InlineData(".=.", PlatformPieces.Lone)]
    [InlineData("#=.", 8)]
    [InlineData(".=#", 12)]
    [InlineData("#=#", 4)]
    [InlineData("===", 4)]
    [InlineData("#==", 16)]
    [InlineData("==#", 20)]
    [InlineData("==.", 40)]
    [InlineData(".==", 44)]
    public void APlatformJoinsItsNeighbours(string row, byte piece)
    {
        world.Paint(row.Remove(1, 1).Insert(1, ".")).Tiles.PlaceTile(0, 1, Plank);
        Frames(4);
        Assert.Equal(piece, world[0, 1].Shape);
    }

    [Fact]
    public void PlatformsOnADiagonalBecomeStairsUnlessTheyAreLocked()
    {
        foreach (var (i, j) in new[] { (0, 0), (1, 1), (2, 2), (2, 4), (1, 5), (0, 6) }) world.Tiles.PlaceTile(i, j, Plank);
        world[0, 6].Add<TileShapeStateLockComponent>();
        Frames(4);
        Assert.Equal([@"../.\..", @"./...\.", @"/.....="], world.Picture(3, 7));
    }
}
