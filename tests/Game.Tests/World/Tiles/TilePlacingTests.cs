using ThornveilTileComponent;
using static Thornveil.Tests.TileWorld;

namespace Thornveil.Tests;

public sealed class TilePlacingTests : IDisposable
{
    const int Lantern = 180004, Picture = 190011, Cactus = 30037;

    readonly TileWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData(Torch, 1, 1, false, "...", "...", "...")]
    [InlineData(Torch, 1, 1, true, "...", "..#", "...")]
    [InlineData(Torch, 1, 0, false, "...", "...", "...")]
    [InlineData(Chest, 0, 1, true, "...")]
    [InlineData(Lantern, 31, 1, false, "...")]
    [InlineData(Lantern, 0, 1, true, ".#.", "...")]
    [InlineData(Table, 1, 0, false, "...", "#.#")]
    [InlineData(Table, 1, 0, true, "...", "##.")]
    [InlineData(Table, 1, 0, false, ".i.", "##.")]
    [InlineData(Table, 0, 31, false, "...")]
    [InlineData(Sapling, 1, 0, true, ".", "g")]
    [InlineData(Sapling, 1, 0, false, ".", "S")]
    [InlineData(Cactus, 1, 0, true, ".", "s")]
    [InlineData(TileIds.Vine, 0, 0, true, "v", ".")]
    [InlineData(TileIds.Vine, 0, 0, false, "#", ".")]
    [InlineData(TileIds.Waterweed, 1, 0, true, "~", "s")]
    public void ATileNeedsRoomAndSupport(int tileId, int i, int j, bool fits, params string[] scene) =>
        Assert.Equal(fits, world.Paint(scene).Tiles.CanPlaceTile(i, j, tileId));

    [Theory]
    [InlineData(0, 1, false, ".C.", "###")]
    [InlineData(0, 0, true, ".C.", "###")]
    [InlineData(1, 0, false, "#i.", "...")]
    [InlineData(1, 0, true, "#i#", "...")]
    [InlineData(2, 0, false, "m", "v", "v")]
    [InlineData(0, 0, true, "m", "v", "v")]
    [InlineData(0, 0, false, ".")]
    public void ATileThatHoldsAnotherCannotBeDug(int i, int j, bool canDig, params string[] scene) =>
        Assert.Equal(canDig, world.Paint(scene).Tiles.CanDigTile(i, j));

    [Fact]
    public void ALargeTileHoldsAndIsHeldWithAllItsCells()
    {
        world.Paint("C..", "...", "###").Put(1, 0, Table);
        Assert.False(world.Tiles.CanDigTile(1, 1));
        Assert.False(world.Tiles.CanDigTile(0, 1));
        Assert.True(world.Tiles.CanDigTile(0, 2));
    }

    [Fact]
    public void AWallStaysWhileSomethingHangsOnIt()
    {
        world.Paint("....", "..ii", "...#");
        foreach (var cell in world.Grid.Box(0, 0, 3, 4)) cell.WriteWall(WallTypeConst.Wood);
        Assert.True(world.Tiles.PlaceTile(1, 0, Picture));
        Frames(3);
        Assert.Equal([false, false, true],
            new[] { (2, 1), (1, 2), (1, 3) }.Select(at => world.Tiles.CanDigWall(at.Item1, at.Item2)));
    }

    [Fact]
    public void ACellThatAWaitingTileWillCoverIsTaken()
    {
        Assert.True(world.Tiles.PlaceTile(0, 0, Cabinet));
        Assert.False(world.Tiles.CanPlaceTile(1, 1, Brick));
    }

    [Fact]
    public void AForcedTileDigsWhatItOverlapsAndKeepsItsOwnContents()
    {
        world.Store(world.Put(0, 1, Cabinet), (7, 3));
        world.Store(world.Put(0, 0, Chest), (8, 4));
        world.Tiles.PlaceTile(0, 0, Cabinet, force: true);
        var fresh = new TileChestData();
        fresh.AddItem(9, 5, 0);
        world.Tiles.SetTileExtraData(0, 0, fresh.InCode());
        Frames(10);

        Assert.Equal(["??.", "??."], world.Picture(2, 3));
        Assert.True(CrossTileLinks.IsWhole(world[0, 0]));
        Assert.Equal(fresh.InCode(), world[1, 1].ExtraData);
        Assert.Equal([(7, 3), (8, 4), (Chest, 1), (Cabinet, 1)], world.TakeDrops());
    }

    [Fact]
    public void APlacementThatIsGivenUpOrReplacedFreesItsCells()
    {
        world.Tiles.PlaceTile(5, 31, Cabinet, force: true);
        world.Tiles.PlaceTile(5, 10, Cabinet, force: true);
        world.Tiles.PlaceTile(5, 10, Brick, force: true);
        Frames(4);
        Assert.True(world.Tiles.CanPlaceTile(6, 31, Brick) && world.Tiles.CanPlaceTile(6, 11, Brick));
    }

    [Theory]
    [InlineData(WallTypeConst.NatureStone, false, WallTypeConst.Brick, 0)]
    [InlineData(WallTypeConst.Wood, false, WallTypeConst.Wood, 0)]
    [InlineData(WallTypeConst.Wood, true, WallTypeConst.Brick, 1)]
    public void ABuiltWallGivesWayOnlyToForce(short before, bool force, short after, int drops)
    {
        world[5, 5].WriteWall(before);
        world[5, 5].Add(new WallPlaceComponent(ConfigManager.GetWallIdByTypeAndState(WallTypeConst.Brick, 0), force));
        Frames(8);
        Assert.Equal((after, drops), (world[5, 5].WallType, world.TakeDrops().Count));
    }

    [Fact]
    public void NobodyIsWalledInUntilTwoFramesAfterTheyLeft()
    {
        var body = world.Entities.Create<ThornveilCreatureComponent.CreatureUnitComponent>(default);
        world.Entities.Add(body, new Engine.Entities.Position(new(10.25f, -0.3f, 0)));
        world.Entities.Add(body, Engine.Physics.Collider.Box(new(0, 0.5f), new(0.7f, 1)));
        Frames();
        Assert.Equal([9, 10], Enumerable.Range(0, 32).Where(j => !world.Tiles.CanPlaceTile(0, j, Brick)));
        Assert.True(world.Tiles.CanPlaceTile(0, 9, Torch));

        world.Entities.Destroy(body);
        Frames();
        Assert.True(world[0, 9].Has<TileOccupyComponent>());
        Frames();
        Assert.True(world.Tiles.CanPlaceTile(0, 9, Brick));
    }
}
