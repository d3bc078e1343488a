using Engine.Scene;
using Thornveil.Network;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

public sealed class ContainerTests : UseFixture
{
    const int Frame = 220001, Rack = 220004, Plate = 220005;

    [Fact]
    public void AChestShowsItsUseForAsLongAsItsPanelSays()
    {
        var chest = Build(TileWorld.Cabinet);
        var view = new SceneObject("chest").Add<Lid>();
        Tiles.AddTileGoAtTileIndex(chest.Index, view.Object);
        Tiles.AddTileInteractiveStartComponent(chest.I, chest.J);
        Frames(3);
        Tiles.AddTileInteractiveEndComponent(chest.I + 1, chest.J + 1);
        Frames(3);
        Assert.Equal([true, false], view.Shown);
    }

    [Fact]
    public void AChestIsFilledAndEmptiedAloneAndForTheRoom()
    {
        var chest = Build(TileWorld.Cabinet);
        var contents = new TileChestExtraData();
        contents.Expansion(8);
        contents.SetChestData(7, Apple, 5);
        Bag.SetItem(0, ItemProxy.CreateItem(Apple, 5));
        var open = new OpenChest(chest);
        open.MoveInventoryToChestSlot(0, 7);
        Frames(2);
        Assert.Equal(contents.chestDataList, new TileChestExtraData(chest.Above.Right.ExtraData).chestDataList);

        var reports = Host();
        open.ChestToPackage();
        Assert.Empty(chest.ExtraData);
        Assert.Equal(TileTypeConst.Chest, Assert.IsType<TileReport.ExtraData>(Assert.Single(reports)).TileType);
    }

    [Fact]
    public void AStackThatIsDraggedOntoItsLikeInAChestJoinsItThere()
    {
        var open = new OpenChest(Build(TileWorld.Cabinet));
        Bag.SetItem(0, ItemProxy.CreateItem(Apple, 3));
        open.MoveInventoryToChestSlot(0, 7);
        Bag.SetItem(0, ItemProxy.CreateItem(Apple, 5));
        open.MoveInventoryToChestSlot(0, 7);
        Assert.Equal((8, 0), (open[7].Count, Bag.GetItemCount(Apple)));
    }

    [Theory]
    [InlineData(TileTypeConst.Chest, "PanelChest")]
    [InlineData(TileTypeConst.CraftingTable, "PanelCrafting")]
    [InlineData(TileTypeConst.Furnace, "PanelFurnace")]
    [InlineData(TileTypeConst.AlchemyTable, "PanelAlchemy")]
    [InlineData(TileTypeConst.EnchantmentTable, "PanelEnchantment")]
    public void AStationOpensItsPanel(short type, string panel)
    {
        var station = Build(ConfigManager.GetTileIdByTypeAndState(type, 0));
        Tiles.Interactive(station.Entity);
        FramesUntil(() => Views.GetActiveView(panel)?.state == VState.appeared);
    }

    [Fact]
    public void APlateTakesOneOfWhatItAcceptsAndThePlayerHasAndDropsItAgain()
    {
        var plate = Build(Plate);
        var picker = new TileSingleContainerInteractiveEvent(plate);
        var reports = Host();
        Bag.PickItem(Brick, 5);
        picker.OnClickCallAlertBack(Bag.Items[0]);
        picker.OnClickCallAlertBack(ItemProxy.CreateItem(Apple, 1));
        Assert.Empty(plate.ExtraData);

        Bag.PickItem(Apple, 5);
        picker.OnClickCallAlertBack(Bag.Items[1]);
        picker.OnClickCallAlertBack(Bag.Items[1]);
        Assert.Equal((4, 5, 1), (Bag.GetItemCount(Apple), Bag.GetItemCount(Brick), reports.Count));

        picker.OnClickCallAlertBack(null);
        Frames(5);
        Assert.Equal(0, new TileSingleContainerEventData(plate.ExtraData).itemId);
        var pile = Entities.Get<ItemUnitComponent>(Assert.Single(Entities.Query().All<ItemUnitComponent>().ToList()));
        Assert.Equal((Apple, 1), (pile.itemId, pile.count));
    }

    [Fact]
    public void AFrameKeepsWhatItShowsWhenItIsOfferedAnItemThatTheTablesLack()
    {
        var frame = Build(Frame);
        var picker = new TileSingleContainerInteractiveEvent(frame);
        Bag.PickItem(Apple, 1);
        picker.OnClickCallAlertBack(Bag.Items[0]);

        Bag.SetItemWithOutCheck(0, ItemProxy.CreateItem(49999999, 1));
        picker.OnClickCallAlertBack(Bag.Items[0]);
        Assert.Equal(Apple, new TileSingleContainerEventData(frame.ExtraData).itemId);
    }

    [Fact]
    public void AnItemThatWasUsedUpAfterItWasChosenChangesNothingAndIsNoError()
    {
        var frame = Build(Frame);
        var picker = new TileSingleContainerInteractiveEvent(frame);
        Bag.PickItem(Apple, 2);
        var chosen = Bag.Items[0];
        picker.OnClickCallAlertBack(chosen);

        chosen.ItemCount = 0;
        picker.OnClickCallAlertBack(chosen);
        Assert.Equal(Apple, new TileSingleContainerEventData(frame.ExtraData).itemId);
        Assert.Empty(Complaints);
    }

    [Fact]
    public void ARackTakesTheChosenOfTwoSwordsWithItsOwnWear()
    {
        var rack = Build(Rack);
        Bag.PickItem(Sword, 70);
        Bag.PickItem(Sword, 120);
        new TileSingleContainerInteractiveEvent(rack).OnClickCallAlertBack(Bag.Items[1]);
        Assert.Equal((120, 70), (new TileSingleContainerEventData(rack.ExtraData).itemNum, Bag.GetItemCount(Sword)));
    }
}
