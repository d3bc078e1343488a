using Thornveil.Network;
using ThornveilTileComponent;

namespace Thornveil.Tests;

public sealed class GrowthTests : IDisposable
{
    const int FramesAMinute = 3600;
    const int YoungTree = 30001, Hive = 150001;

    readonly TileWorld world = new(32, 128);

    public void Dispose() => world.Dispose();

    /// <summary>In long frames: the slow clock does not care.</summary>
    void Minutes(int count)
    {
        for (int second = 0; second < 60 * count; second++) world.World.Update(1);
        Frames(10);
    }

    [Fact]
    public void TenMinutesTurnABareHillGreen()
    {
        static int Top(int j) => (int)(14 + 12 * MathF.Sin(j / 10f));
        var hill = world.Grid.Box(0, 0, 32, 128).Where(cell => cell.I <= Top(cell.J)).ToList();
        foreach (var cell in hill) world.Tiles.SetTile(cell.I, cell.J, TileTypeConst.Mud, TurfGrowthRules.StateNormal);

        Frames(10 * FramesAMinute);
        Assert.All(hill, cell =>
            Assert.Equal(cell.I == Top(cell.J) ? TurfGrowthRules.StateGrass : TurfGrowthRules.StateNormal, cell.State));
    }

    [Fact]
    public void GrassIsFlattenedUnderABlockAndThenDies()
    {
        world.Paint("ggg").Tiles.PlaceTile(1, 1, Brick);
        Frames(5);
        Assert.Equal(["gtg"], world.Picture(1, 3));
        Frames(60);
        Assert.Equal(["gmg"], world.Picture(1, 3));
    }

    [Fact]
    public void UnderLavaMossGrowsAndTurfDoesNot()
    {
        world.Paint("^^#", "..#");
        world.Tiles.SetTile(0, 0, TileTypeConst.Mud, 0);
        world.Tiles.SetTile(0, 1, TileTypeConst.Stone, 0);
        Frames(120);
        Assert.Equal((0, 2), (world[0, 0].State, world[0, 1].State));
    }

    [Fact]
    public void AGuestGrowsNoTurfOfItsOwn()
    {
        ThornveilNetworkSession.Instance.SetSessionState(SessionState.InRoom);
        world.Paint("tm");
        Frames(120);
        Assert.Equal(["tm"], world.Picture(1, 2));
    }

    [Fact]
    public void ASaplingGrowsWhereItHasRoomAndBearsFruitAgainAfterAHarvest()
    {
        world.Paint("..#", "...", "...", "mmm");
        Frames();
        var free = world.Put(1, 0, Sapling);
        var blocked = world.Put(1, 2, Sapling);
        Minutes(9);
        Assert.Equal(Sapling, free.TileId);
        Minutes(1);
        Assert.Equal((YoungTree, Sapling), (free.TileId, blocked.TileId));

        world.Tiles.SetTile(3, 2, TileTypeConst.Empty, 0);
        Minutes(1);
        Assert.Equal(YoungTree, blocked.TileId);

        Minutes(10);
        Assert.Equal(AppleTree, world[5, 0].TileId);
        Assert.Empty(world.TakeDrops());
        for (int harvest = 0; harvest < 2; harvest++)
        {
            Assert.True(world.Tiles.TryHarvestTileFruit(4, 0));
            Assert.False(world.Tiles.TryHarvestTileFruit(4, 0));
            Minutes(10);
            Assert.Equal([(Apple, 1), (Apple, 1), (Apple, 1)], world.TakeDrops());
        }
    }

    [Fact]
    public void APlantIsNeverGoneWhileItGrows()
    {
        world.Paint("...", "...", "...", "mmm");
        Frames();
        var plant = world.Put(1, 0, Sapling);
        while (plant.TileId == Sapling) world.World.Update(1);
        Assert.Equal(YoungTree, plant.TileId);
    }

    [Fact]
    public void FruitThatStillWaitsToBeAppliedCanBeHarvested()
    {
        world.Put(0, 0, AppleTree).Remove<UpdateInterval>();
        world.Tiles.SetTileExtraData(0, 0, new TileFruitData { fruitItemId = Apple, fruitItemCount = 2 }.InCode());
        Assert.True(world.Tiles.TryHarvestTileFruit(0, 0));
        Frames(2);
        Assert.Equal([(Apple, 1), (Apple, 1)], world.TakeDrops());
    }

    [Fact]
    public void ANestIsOpenWhileItHasRoom()
    {
        var hive = world.Put(0, 0, Hive);
        Minutes(2);
        var counters = new TileNestMemberData(hive.ExtraData);
        Assert.Equal((200016, 3, 1), (counters.creatureId, counters.createMaxNum, counters.realityCreateNum));
        Assert.True(hive.GetOrDefault<TileNestMemberComponent>().openCreate);

        counters.creatureNum = 3;
        world.Tiles.SetTileExtraData(0, 0, counters.InCode());
        Minutes(2);
        Assert.False(hive.Has<TileNestMemberComponent>());
    }
}
