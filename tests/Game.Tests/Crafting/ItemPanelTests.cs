using Engine.Entities;
using Engine.Input;
using Engine.Interface;
using Engine.Scene;
using ThornveilPlayerComponent;

namespace Thornveil.Tests;

public sealed class ItemPanelTests : HudFixture
{
    const int Rack = 220004;

    static SceneObject BagSlot(int slot) => Hud.UiItemList[slot].ItemGameObject;

    static SceneObject ChestSlot(int slot) => Node<PanelChest>($"{slot}");

    static void Drag(SceneObject from, SceneObject to)
    {
        Hold(Middle(from), Middle(from) + new Vector2(25, 0), Middle(to));
        LetGo();
    }

    static void Swipe(SceneObject from, SceneObject to, float holdFor) => Swipe(Middle(from), Middle(to), holdFor);

    static void TurnWheel(SceneObject over, int notches)
    {
        InputFeed.MoveMouse(Middle(over));
        Frames();
        InputFeed.TurnWheel(new(0, notches));
        Seconds(0.5f);
    }

    static Cell OpenAChest() => Open(Chest);

    static Cell Open(int station)
    {
        for (int j = 99; j <= 102; j++) Tiles.PlaceTile(420, j, Brick, force: true, playAudio: false);
        Frames(8);
        Tiles.PlaceTile(421, 100, station, force: true, playAudio: false);
        Frames(8);
        Tiles.Interactive(Grid[421, 100].Entity);
        Seconds(1);
        return Grid[421, 100];
    }

    [Fact]
    public void StacksCrossBetweenBagAndChestByCountAndByDrag()
    {
        var chest = OpenAChest();
        Click(BagSlot(WoodSlot));
        TurnWheel(Node<PanelNumberFilter>("ScrollView"), -3);
        Click(Node<PanelNumberFilter>("[CLK]Reduce"));
        Click(Node<PanelNumberFilter>("[CLK]OK"));
        Assert.Equal(4, Bag.GetItemCount(Wood));

        Drag(BagSlot(0), ChestSlot(6));
        Drag(ChestSlot(0), ChestSlot(24));
        Drag(ChestSlot(6), BagSlot(WoodSlot));
        Drag(BagSlot(1), Node<PanelChest>("[CLK]sort"));
        Assert.Equal([(Wood, 46), (Wood, 4)], new TileChestExtraData(chest.ExtraData).GetItemIdAndItemCountArray());
        Assert.Equal((Apple, Sword), (Bag.Items[WoodSlot].ItemId, Bag.Items[1].ItemId));

        Click(ChestSlot(24));
        Click(Node<PanelNumberFilter>("[CLK]Raise"));
        Click(Node<PanelNumberFilter>("[CLK]OK"));
        Assert.Equal(1, Bag.GetItemCount(Wood));
    }

    [Fact]
    public void AHeldButtonOfThePickerCountsEverFaster()
    {
        OpenAChest();
        Click(BagSlot(WoodSlot));
        var picker = Views.GetActiveView<PanelNumberFilter>()!;
        Hold(Middle(Node<PanelNumberFilter>("[CLK]Reduce")));
        Seconds(1);
        Assert.Equal(48, picker.Number);
        Seconds(2);
        LetGo();
        Assert.InRange(picker.Number, 20, 35);
    }

    [Fact]
    public void WhatIsCarriedOutOfAChestIsObtained()
    {
        var chest = OpenAChest();
        Drag(BagSlot(WoodSlot), ChestSlot(1));
        var contents = new TileChestExtraData(chest.ExtraData);
        contents.SetChestData(0, Fireball, 3);
        Tiles.SetTileExtraData(chest.I, chest.J, contents.InCode());
        Frames();

        var gatherWood = QuestTaskProxy.Instance.lastModel!;
        int before = gatherWood.count;
        Drag(ChestSlot(1), BagSlot(30));
        Assert.Equal(before + 50, gatherWood.count);

        Drag(ChestSlot(0), BagSlot(0));
        Assert.Equal(Fireball, Assert.Single(MagicProxy.Instance.itemMagicModelList).ItemId);
    }

    [Theory]
    [InlineData(Furnace, ViewName.PanelFurnace, "storeFuelItem", WoodSlot)]
    [InlineData(EnchantmentTable, ViewName.PanelEnchantment, "srcItem", 1)]
    [InlineData(Rack, ViewName.PanelSetSingleItem, "[CLK]SelectItem", 1)]
    public void AnItemThatIsDroppedOnAPlaceOfThePanelLiesThere(int tile, string panel, string place, int bagSlot)
    {
        for (int j = 99; j <= 102; j++) Tiles.SetWallTypeAndState(421, j, 7, 0);
        Open(tile);
        Drag(BagSlot(bagSlot), Views.GetActiveView(panel)!.skin.FindDeep(place)!);
        if (Views.GetActiveView<PanelNumberFilter>() is not null) Click(Node<PanelNumberFilter>("[CLK]OK"));
        Assert.True(Views.GetActiveView(panel)!.skin.FindDeep(place)!.Find("IconImage")!.Active);
        Strike(Key.Escape);
        Assert.True(Bag.Items[bagSlot].IsEmpty);
    }

    [Theory]
    [InlineData(Chest)]
    [InlineData(CraftingTable)]
    public void DeathClosesWhatHeHasOpen(int station)
    {
        Open(station);
        World.Entities.Get<PlayerInfomationComponent>(Player).hp = 0;
        Seconds(1);
        Assert.DoesNotContain(Views.GetPanelViews_Active(), view => !view.attri.isUI);
    }

    [Fact]
    public void AChestThatIsDugAwayClosesItsPanelAndItsPicker()
    {
        var chest = OpenAChest();
        Click(BagSlot(WoodSlot));
        Tiles.DigTile(chest.I, chest.J);
        Seconds(1);

        Assert.DoesNotContain(Views.GetPanelViews_Active(), view => view is PanelChest or PanelNumberFilter);
        Assert.False(Hud.InventoryIsOpen);
    }

    [Theory]
    [InlineData(CraftingTable, ViewName.PanelCrafting)]
    [InlineData(AlchemyTable, ViewName.PanelAlchemy)]
    public void ATableThatIsDugAwayClosesItsPanel(int station, string panel)
    {
        var table = Open(station);
        Assert.NotNull(Views.GetActiveView(panel));
        Tiles.DigTile(table.I, table.J);
        Seconds(1);
        Assert.Null(Views.GetActiveView(panel));
    }

    [Theory]
    [InlineData(ViewName.PanelHeadDetails)]
    [InlineData(ViewName.PanelMiniMap)]
    public void AChestDoesNotOpenBeneathAnotherPanel(string other)
    {
        Views.ShowView(other);
        OpenAChest();
        Assert.Null(Views.GetActiveView(other));
    }

    [Fact]
    public void AMouseThatRestsOnItsWayToThePickerDoesNotCoverIt()
    {
        OpenAChest();
        Click(BagSlot(WoodSlot));
        InputFeed.MoveMouse(Middle(BagSlot(0)));
        Seconds(1);
        Assert.Null(Views.GetActiveView<PanelItemInfo>());
        Assert.NotNull(Views.GetActiveView<PanelNumberFilter>());
    }

    [Fact]
    public void ADiscoverysBannerKeepsClearOfTheChestAlsoWhenTheBagIsShut()
    {
        OpenAChest();
        Strike(Key.Tab);
        new EncyclopediaToastArgs(CollectionService.Instance.Table.Entries.First()).Show();
        Seconds(1);
        var slot = ChestSlot(16).Box().BoundsIn(Views.UIRoot!);
        Assert.False(Node<PanelEncyclopediaToast>("Toast").Box().BoundsIn(Views.UIRoot!).Overlaps(slot));
    }

    [Theory]
    [InlineData(Chest, ViewName.PanelChest)]
    [InlineData(CraftingTable, ViewName.PanelCrafting)]
    public void ATilesPanelStaysOpenForAStepAndClosesWhenHeWalksAway(int station, string panel)
    {
        Open(station);
        foreach (var (cells, isOpen) in new[] { (2, true), (10, false) })
        {
            World.Entities.Get<Position>(Player).XY += new Vector2(cells, 0);
            Seconds(0.7f);
            Assert.Equal(isOpen, Views.GetActiveView(panel) is not null);
        }
    }

    [Fact]
    public void AFingerCarriesAStackOfTheChestOnlyAfterHoldingIt()
    {
        var chest = OpenAChest();
        Drag(BagSlot(WoodSlot), ChestSlot(0));
        byte[] before = chest.ExtraData;
        Swipe(ChestSlot(0), ChestSlot(3), holdFor: 0);
        Assert.Equal(before, chest.ExtraData);

        Swipe(ChestSlot(0), ChestSlot(0), holdFor: 0.5f);
        Assert.Null(Views.GetActiveView<PanelNumberFilter>());

        Swipe(ChestSlot(0), ChestSlot(3), holdFor: 0.5f);
        Swipe(ChestSlot(3), BagSlot(30), holdFor: 0.5f);
        Assert.Equal(new(Wood, 50), Bag.Items[30].ToStack());
    }

    [Fact]
    public void TheQuestAndAMissingMaterialLeadToTheirRecipes()
    {
        var quests = QuestTaskProxy.Instance;
        while (!quests.lastModel!.info.Values.Contains(CraftingTable))
        {
            quests.lastModel.count = quests.lastModel.info.CompleteCount;
            Assert.True(quests.TryClaim(quests.lastModel.id));
        }
        new CraftingArgs(Grid[0, 0]).Show();
        Seconds(1);
        var panel = Views.GetActiveView<PanelCrafting>()!;
        Click(Node<PanelCrafting>("[CLK]tag1"));
        Click(Node<PanelCrafting>("[CLK]task"));
        Assert.Equal(CraftingTable, panel.Current!.Output.ItemId);

        const int GlassBottle = 40000057;
        Click(Node<PanelCrafting>("[CLK]tag2"));
        Click(Node<PanelCrafting>("[CLK]sub_2_1"));
        Click(Node<PanelCrafting>($"item{AlchemyTable}"));
        Click(Node<PanelCrafting>("[CLK]Mat2"));
        Assert.StartsWith("铁锭", Views.GetView<PanelTipsBlur>()!.Args.Content);
        Assert.Equal(IronIngot, panel.Current!.Output.ItemId);

        Click(Node<PanelCrafting>("[CLK]tag2"));
        Click(Node<PanelCrafting>("[CLK]sub_2_1"));
        Click(Node<PanelCrafting>($"item{AlchemyTable}"));
        Click(Node<PanelCrafting>("[CLK]Mat3"));
        FramesUntil(() => panel.Current!.Output.ItemId == GlassBottle);

        Click(Node<PanelCrafting>("[CLK]tag2"));
        Click(Node<PanelCrafting>("[CLK]sub_2_3"));
        Click(Node<PanelCrafting>($"item{Bed}"));
        Click(Node<PanelCrafting>("[CLK]Mat2"));
        Assert.StartsWith("白羊毛来自羊驼", Views.GetView<PanelTipsBlur>()!.Args.Content);
        FramesUntil(() => panel.Current!.Output.ItemId == ItemIDConst.ITEM_ID_White_Wool);
    }

    [Fact]
    public void AtATableAMaterialThatIsMadeByHandLeadsToItsRecipeToo()
    {
        const int LivingBed = 170001, Cloth = 40000100;
        new CraftingArgs(Grid[0, 0]).Show();
        Seconds(1);
        Click(Node<PanelCrafting>("[CLK]tag2"));
        Click(Node<PanelCrafting>("[CLK]sub_2_3"));
        Click(Node<PanelCrafting>($"item{LivingBed}"));
        Click(Node<PanelCrafting>("[CLK]Mat2"));
        FramesUntil(() => Views.GetActiveView<PanelCrafting>()!.Current!.Output.ItemId == Cloth);
    }

    /// <summary>He stands in the piles that he has dug.</summary>
    [Fact]
    public void APileThatComesInDoesNotStopTheList()
    {
        new CraftingArgs(Grid[0, 0]).Show();
        Seconds(1);
        var list = Node<PanelCrafting>("ScrollView1").Get<CraftingItemScrollView>()!;
        list.ScrollToIndexOffset(12);
        Frames(3);
        Bag.PickItem(Wood, 1);
        Seconds(3);
        Assert.Equal(12, list.CenterIndex);
    }

    /// <summary>What he can make by now comes first, but not before he has let go.</summary>
    [Fact]
    public void APileThatComesInDoesNotChangeWhichRecipeHeIsPressing()
    {
        new CraftingArgs(Grid[0, 0]).Show();
        Seconds(1);
        var row = Node<PanelCrafting>("ScrollView1").Find("content")!.Children.Last(row => row.Active);
        string pressed = row.Name;
        Hold(Middle(row));
        Bag.PickItem(Stone, 30);
        Frames(2);
        LetGo();
        Assert.Equal(pressed, $"item{Views.GetActiveView<PanelCrafting>()!.Current!.Output.ItemId}");
    }

    [Fact]
    public void AListThatIsHeldStillShowsWhatHeCanMakeByNow()
    {
        new CraftingArgs(Grid[0, 0]).Show();
        Seconds(1);
        var list = Node<PanelCrafting>("ScrollView1");
        Hold(Middle(list), Middle(list) + new Vector2(0, 25), Middle(list) + new Vector2(0, 90));
        Seconds(1);
        Bag.RemoveItem(WoodSlot);
        Frames(2);
        var rows = list.Find("content")!.Children.Where(row => row.Active);
        Assert.DoesNotContain(rows, row => !row.Find("ItemImage")!.Get<Image>()!.Grey);
        LetGo();
    }

    /// <summary>He presses before the list that he has flung is at rest.</summary>
    [Fact]
    public void AHeldButtonGoesOnWithWhatItMadeFirst()
    {
        new CraftingArgs(Grid[0, 0]).Show();
        Seconds(1);
        Node<PanelCrafting>("ScrollView1").Get<ScrollRect>()!.Velocity = new(0, 600);
        Hold(Middle(Node<PanelCrafting>("[CLK]make")));
        FramesUntil(() => Bag.GetItemCount(Wood) < 50);
        var made = Views.GetActiveView<PanelCrafting>()!.Current;
        Seconds(1);
        Assert.Same(made, Views.GetActiveView<PanelCrafting>()!.Current);
    }

    [Fact]
    public void TheKeyPutsAwayWhatItHasOpenedAndUsesNothingThatAPanelHides()
    {
        OpenAChest();
        Entities.PlaceUnit(Player, new(102.5f, 421));
        Seconds(1);
        Assert.False(IsOpen());

        Strike(Key.E);
        Assert.True(IsOpen());
        Strike(Key.E);
        Assert.False(IsOpen());

        Strike(Key.C);
        Strike(Key.E);
        Assert.False(IsOpen());

        static bool IsOpen() => Views.GetActiveView<PanelChest>() is not null;
    }

    [Fact]
    public void TwoWaysToOneThingAreToldApartByAMaterial()
    {
        new CraftingArgs().Show();
        Seconds(1);
        Click(Node<PanelCrafting>("[CLK]tag2"));
        var rows = Node<PanelCrafting>("ScrollView1").Find("content")!.Children.Where(row => row.Active)
            .ToLookup(row => row.Find("NameText")!.Get<Label>()!.Text, row => row.Find("Remark")!.Get<Label>()!.Text);
        Assert.Equivalent(new[] { "用史莱姆凝胶", "用煤炭" }, rows["火把"]);
        Assert.Equal([""], rows["木箱"]);
    }

    [Fact]
    public void AClickOnABuffTellsOfItUntilItEnds()
    {
        World.GetSystem<ThornveilBuffSystem.BuffCreateSystem>().AddBuffToUnit(Player, (uint)BuffId.AttriFire, 1, 4);
        Click(Node<SceneMain>("[CLK]charactorInfo"));
        Click(Node<PanelHeadDetails>("Buff").Children[0]);
        Assert.Equal("状态", Views.GetActiveView<PanelItemInfo>()!.Args.Display.TagLabel);

        FramesUntil(() => Views.GetActiveView<PanelItemInfo>() is null);
        Assert.False(Node<PanelHeadDetails>("Buff").Children[0].Active);
    }

    [Fact]
    public void TheWheelTurnsTheRecipesAndAHeldButtonRepeatsWhileTheMaterialsLast()
    {
        Strike(Key.C);
        var panel = Views.GetActiveView<PanelCrafting>()!;
        Click(Node<PanelCrafting>("[CLK]tag2"));
        var first = panel.Current!;
        TurnWheel(Node<PanelCrafting>("ScrollView1"), -1);
        Assert.NotEqual(first, panel.Current);

        Click(Node<PanelCrafting>($"item{CraftingTable}"));
        Hold(Middle(Node<PanelCrafting>("[CLK]make")));
        Seconds(1.3f);
        LetGo();
        Assert.Equal((3, 20), (Bag.GetItemCount(CraftingTable), Bag.GetItemCount(Wood)));

        Hold(Middle(Node<PanelCrafting>("[CLK]make")));
        Seconds(3);
        LetGo();
        Assert.Equal((5, CraftingTable), (Bag.GetItemCount(CraftingTable), panel.Current!.Output.ItemId));
    }
}
