using ThornveilPlayerSystem;
using ThornveilTileComponent;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

public class NearbyThingsTests : PlayerAtTheControls
{
    const int Chair = 200002, RuneStone = 240005;

    PlayerInteractiveGetSystem Nearby => World.GetSystem<PlayerInteractiveGetSystem>();

    [Fact]
    public void WhoStandsStillIsOfferedEachThingOnceAndThePointerOutranksTheList()
    {
        Put(10, 34, Chair);
        Put(10, 29, Bed);
        Put(12, 32, Plank);
        Put(10, 36, Chair);
        Frames(3);
        Assert.Equal([Chair, Bed], Nearby.Things.Select(thing => thing.ItemId));

        Nearby.selectedIndex = 1;
        Frames(3);
        Assert.Equal((true, false), Highlights());
        PointAt(Grid[10, 34].Center);
        Frames(3);
        Assert.Equal((false, true), Highlights());

        GameAction.Left.Press();
        Frames(2);
        Assert.Empty(Nearby.Things);

        (bool Bed, bool Chair) Highlights() =>
            (Grid[10, 29].Has<TileInteractSelectedComponent>(), Grid[10, 34].Has<TileInteractSelectedComponent>());
    }

    [Fact]
    public void OnlyAPlantThatBearsFruitTakesTheClickFromTheFoodInHisHand()
    {
        Put(10, 34, AppleTree);
        Take(Apple, 5);
        Frames(3);
        Assert.Empty(Nearby.Things);
        Click(GameAction.Use, 10, 34);
        Assert.Equal(4, Bag.GetItemCount(Apple));

        Tiles.SetTileExtraData(10, 34, new TileFruitData(Apple, 3).InCode());
        Frames(3);
        Assert.Single(Nearby.Things);
        Click(GameAction.Use, 10, 34);
        Assert.False(new TileFruitData(Grid[10, 34].ExtraData).HasFruit);
        Assert.True(Bag.GetItemCount(Apple) >= 4);
    }

    [Theory, InlineData(Chest, true), InlineData(Door, false), InlineData(RuneStone, false)]
    public void AWallInHandGoesBehindFurnitureButADoorOpensAndARuneStoneIsRead(int tileId, bool getsWall)
    {
        var cell = Grid[10, 34];
        Put(10, 34, tileId);
        Take(WoodenWall, 9);
        Click(GameAction.Use, 10, 34);
        Assert.Equal((getsWall, !getsWall), (cell.HasWall, (cell.TileId, cell.Shape) != (tileId, 0)));
    }

    [Fact]
    public void HisChoiceSeatsHimAndGetsHimUpAgainAsAHitDoesUnharmed()
    {
        Put(10, 34, Chair);
        Put(11, 34, Torch);
        Frames(3);
        Nearby.UseSelected();
        Assert.False(Entities.Has<InteractivingComponent>(Player));

        Nearby.selectedIndex = 0;
        foreach (bool sits in (bool[])[true, false, true])
        {
            Nearby.UseSelected();
            Seconds(1);
            Assert.Equal(sits, Entities.Has<InteractivingComponent>(Player));
        }

        Entities.Harm(Player, 9, DamageType.Physical, PlayerDeathCause.Normal);
        Frames(3);
        Assert.Equal((false, 100), (Entities.Has<InteractivingComponent>(Player), Vitals.hp));
    }
}
