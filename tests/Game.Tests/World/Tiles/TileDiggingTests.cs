using ThornveilTileComponent;
using static Thornveil.Tests.TileWorld;

namespace Thornveil.Tests;

public sealed class TileDiggingTests : IDisposable
{
    readonly TileWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void AChestSpillsItsNewestContentsAndLeavesNothingToTheNext()
    {
        var chest = world.Put(0, 0, Chest);
        world.Store(chest, (7, 3));
        Frames();
        world.Store(chest, (8, 99));
        world.World.GetSystem<ThornveilTileSystem.TileExtraDataChangeSystem>().Enabled = false;
        world.Tiles.DigTile(0, 0);
        Frames(3);

        Assert.Equal([(7, 3), (8, 99), (Chest, 1)], world.TakeDrops());
        Assert.Null(chest.OwnExtraData);
    }

    [Fact]
    public void ATreeDugAtItsCrownFallsWholeOneFrameLaterAndScattersItsWood()
    {
        world.Put(1, 4, AppleTree);
        world.Tiles.DigTile(5, 4);
        Frames(3);
        Assert.False(world[1, 4].IsEmpty);
        Frames();
        Assert.All(world.Grid.Box(1, 4, 5, 1), cell => Assert.True(cell.IsEmpty && cell.Root == cell));

        var drops = world.TakeUnitRequests();
        Assert.InRange(drops.Count(drop => drop.info.Read().ReadInt() == Wood), 16, 22);
        Assert.All(drops, drop =>
            Assert.True(drop is { angle: >= 45 and <= 134, velocity: 3 or 4, unitPos: { X: 4.5f, Y: > 1 and < 6 } }));
        Assert.True(drops.DistinctBy(drop => drop.unitPos).Count() > 1);
    }

    [Theory]
    [InlineData("#", false, 0.65, 0.85)]
    [InlineData(".", false, 0, 0)]
    [InlineData("#", true, 0, 0)]
    public void AGhoulRisesFromThreeOfFourOldGravesInDeepGround(string subsoil, bool isAPlayers, double least, double most)
    {
        const int Graves = 200;
        world.Paint("#", subsoil);
        for (int n = 0; n < Graves; n++)
        {
            world.Put(2, 0, TileIds.TombStone);
            if (isAPlayers) world.Tiles.SetTileExtraData(2, 0, []);
            world.Tiles.DigTile(2, 0);
            Frames(3);
        }
        Assert.InRange(world.TakeUnitRequests().Count(unit => unit.unitType == UnitType.CREATURE), least * Graves, most * Graves);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void FourCabinetsSideBySideKeepTheirOwnContentsThroughARepair(bool wereWrittenCellByCell)
    {
        if (wereWrittenCellByCell)
            foreach (var cell in world.Grid.Box(0, 1, 2, 8))
                world.Tiles.ApplyNetworkTileChange(cell.I, cell.J, TileTypeConst.Chest, 3);
        for (int k = 0; k < 4; k++)
            world.Store(wereWrittenCellByCell ? world[0, 1 + 2 * k] : world.Put(0, 1 + 2 * k, Cabinet), (10 + k, 1));

        // The box begins in the middle of the third.
        world.Tiles.RepairCrossTileLinksInRegion(1, 6, 5, 5);
        Frames(2);

        foreach (int k in new[] { 2, 0, 3, 1 })
        {
            world.Tiles.DigTile(1, 2 + 2 * k);
            Frames(4);
            Assert.Equal([(10 + k, 1), (Cabinet, 1)], world.TakeDrops());
            Assert.All(world.Grid.Box(0, 1 + 2 * k, 2, 2), cell => Assert.True(cell.IsEmpty));
        }
    }

    [Fact]
    public void TheRestOfAnOverwrittenTileIsUntied()
    {
        world.Put(0, 0, Cabinet);
        world.Tiles.SetTileTypeAndState(1, 1, TileTypeConst.Mud, 0);
        Assert.All(world.Grid.Box(0, 0, 2, 2), cell =>
            Assert.False(cell.Has<TilePartComponent>() || cell.Has<TileRootComponent>()));
    }
}
