using Engine.Graphics;
using Engine.Input;
using Engine.Interface;
using Engine.Scene;
using ThornveilPlayerComponent;
using ThornveilPlayerSystem;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

public class HudTests : HudFixture
{
    const int SwordSlot = 1, FreeSlot = 27;

    static readonly Vector2 InTheWorld = new(900, 400);

    [Fact]
    public void ADraggedItemChangesPlacesIsTakenInHandGoesBackOrIsThrownOut()
    {
        Strike(Key.Tab);
        Click(Slot(WoodSlot));
        Hold(Middle(Slot(WoodSlot)), Middle(Slot(FreeSlot)));
        LetGo();
        Assert.Equal(("", "50"), (Count(WoodSlot), Count(FreeSlot)));
        Assert.Equal(FreeSlot, Assert.Single(Hud.UiItemList, slot => slot.Highlighted).Index);

        // Into his hand, from which the pickaxe comes back. For a finger even the stick that digs is his hand.
        Hold(Middle(Slot(SwordSlot)), Middle(Node<SceneMain>("hands")));
        LetGo();
        Assert.Equal(Pickaxe, Bag.Items[SwordSlot].ItemId);
        Swipe(Middle(Slot(SwordSlot)), Middle(Node<SceneMain>("JoyStickTile")));
        Assert.Equal(Sword, Bag.Items[SwordSlot].ItemId);

        // Onto the drawer's title, and then interrupted by another window and by the pause.
        Hold(Middle(Slot(FreeSlot)), Middle(Node<SceneMain>("Title")));
        LetGo();
        Hold(Middle(Slot(FreeSlot)), InTheWorld);
        InputFeed.LetGoOfEverything();
        Frames(5);
        Assert.Equal("50", Count(FreeSlot));
        Hold(Middle(Slot(FreeSlot)), InTheWorld);
        Strike(Key.Escape);
        LetGo();
        Strike(Key.Escape);
        Assert.Equal("50", Count(FreeSlot));

        int units = UnitManager.Instance.Units.Count;
        Hold(Middle(Slot(FreeSlot)), InTheWorld);
        LetGo();
        Frames(5);
        Assert.Equal((0, units + 1), (Bag.GetItemCount(Wood), UnitManager.Instance.Units.Count));
        Assert.False(Node<SceneMain>("Select").Active);
    }

    /// <summary>Where a death takes everything or nothing, no slot is marked.</summary>
    [Theory, InlineData(1), InlineData(2), InlineData(3)]
    public void TheBagMarksTheSlotsThatADeathLeavesAlone(byte difficulty)
    {
        CurrentWorld.Instance.WorldInfo = CurrentWorld.Instance.WorldInfo with { difficult = difficulty };
        Bag.PickItem(Wood, ItemProxy.CAPACITY * ConfigManager.Instance.ItemDataMap[Wood].StackMax);
        Strike(Key.Tab);
        var mark = Node<SceneMain>("Kept");
        var marked = Hud.UiItemList.Where(slot => mark.Active && mark.Box().ContainsScreenPoint(Middle(Slot(slot.Index))));
        int[] promised = [.. marked.Select(slot => slot.Index)];

        Entities.Add<UnitDieComponent>(Player);
        PlayerDeathTombstoneUtil.CreateDeathTombstoneNow(Entities, Player);
        int[] left = [.. Enumerable.Range(0, ItemProxy.CAPACITY).Where(slot => !Bag.Items[slot].IsEmpty)];
        Assert.Equal(left.Length == ItemProxy.CAPACITY ? [] : left, promised);
    }

    [Theory]
    [InlineData(ViewName.PanelMiniMap), InlineData(ViewName.PanelAchievement), InlineData(ViewName.PanelEncyclopedia)]
    public void APanelMakesWayForTheBagThatItCovers(string panel)
    {
        Views.ShowView(panel);
        Seconds(1);
        Strike(Key.Tab);
        Assert.Equal((null, true), (Views.GetActiveView(panel), Hud.InventoryIsOpen));
    }

    [Fact]
    public void GearAndHealthAreFollowedAlsoInTheNextWorld()
    {
        Strike(Key.Tab);
        Click(Slot(SwordSlot));
        Assert.Equal(Pickaxe, Bag.Items[SwordSlot].ItemId);

        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.CHANGE_WORLD);
        FramesUntil(() => !QuickStart.IsPlaying);
        UntilPlaying();
        Seconds(1);

        var sword = World.GetSystem<PlayerDataSystem>().PlayerModel!.Weapon!;
        sword.ItemCount = sword.ItemData.StackMax / 2;
        Entities.Get<PlayerInfomationComponent>(Player).hp = 12.2f;
        Frames(2);
        Assert.Equal(("50%", "12/100"), (Text(Node<SceneMain>("valueT")), Text(Node<SceneMain>("hpT"))));
        Assert.Equal(0.122, Node<SceneMain>("hpSlider").Get<Image>()!.FillAmount, tolerance: 0.005);
    }

    [Fact]
    public void ADoubleClickInTheBagPutsASwordOnAndNotOffAgain()
    {
        Strike(Key.Tab);
        Hold(Middle(Slot(SwordSlot)));
        LetGo();
        Click(Slot(SwordSlot));
        Assert.Equal(Pickaxe, Bag.Items[SwordSlot].ItemId);
    }

    [Fact]
    public void APieceIsTakenOffInTheDetailsAndItsAttackGoesWithIt()
    {
        Click(Node<SceneMain>("[CLK]charactorInfo"));
        Assert.Equal("6", Text(Node<PanelHeadDetails>("Value")));
        Click(Node<PanelHeadDetails>("[CLK]Weapon"));
        Click(Node<PanelHeadDetails>("[CLK]Weapon"));
        Assert.Equal("5", Text(Node<PanelHeadDetails>("Value")));
        Assert.Single(Bag.Items, item => item.ItemId == Pickaxe);

        Strike(Key.Escape);
        Assert.Equal((null, false), (Views.GetActiveView<PanelHeadDetails>(), GameplayPause.IsActive));
    }

    /// <summary>The mouse rests where it last clicked.</summary>
    [Theory]
    [InlineData(nameof(SceneMain), "[CLK]gameSetting", true), InlineData(nameof(SceneMain), "[CLK]task", true)]
    [InlineData(nameof(SceneMain), "[CLK]InventorySwitch", true), InlineData(nameof(SceneMain), "slot8", false)]
    [InlineData(nameof(SceneMain), "consoleView", false), InlineData(ViewName.PanelMiniMap, "[CLK]location", false)]
    public void TheWheelPassesThroughTheHudButNotThroughListsAndPanels(string view, string node, bool zooms)
    {
        Hud.ShowInventory();
        if (view == nameof(SceneMain)) Strike(Key.Enter);
        else Views.ShowView(view);
        Seconds(1);
        InputFeed.MoveMouse(Middle(Views.GetActiveView(view)!.skin.FindDeep(node)!));
        GameAction.ZoomOut.Press();
        Frames();
        GameAction.ZoomOut.Release();
        Assert.Equal(zooms, RenderManager.Instance.ViewScale > 1);
    }

    /// <summary>It looks around five times a second, and whenever it comes back.</summary>
    [Fact]
    public void TheMinimapIsUpToDateAsSoonAsItIsSwitchedOn()
    {
        int pictures = 0;
        World.GetSystem<MiniMapSystem>().Refreshed += _ => pictures++;
        for (int time = 0; time < 3; time++)
        {
            Hud.MiniMapIsOpen = false;
            Hud.MiniMapIsOpen = true;
            Frames();
        }
        Assert.Equal(3, pictures);
    }

    [Fact]
    public void TheLastItemTakesItsNameAlong()
    {
        var name = Hud.skin.Find("hands/item/nameT")!;
        Assert.Equal("木头", Text(name));
        Bag.ItemSelectItem!.ItemCount = 0;
        Assert.Equal("", Text(name));
    }

    [Fact]
    public void ABuilderIsToldWhichButtonEachItemWaitsFor()
    {
        const int WaterBucket = 40000003;
        var word = Hud.skin.Find("hands/item/word")!;
        Strike(Key.B);
        Assert.Equal(GameAction.Dig.Label(), Text(word));
        Bag.PickItem(WaterBucket, 1);
        Bag.ActivateInventoryItem(Bag.FindSlot(item => item.ItemId == WaterBucket));
        Assert.Equal(GameAction.Use.Label(), Text(word));
    }

    [Fact]
    public void InBuildModeAReleaseOverTheInterfacePlacesNothingAndTheButtonTakesBack()
    {
        var sky = new Vector2(900, 600);
        var button = Middle(Node<SceneMain>("[CLK]gameSetting"));
        Strike(Key.B);
        Hold(sky, button);
        LetGo();
        Assert.Equal(50, Bag.GetItemCount(Wood));

        var cell = Grid.At(Camera.Main!.ScreenToWorld(sky));
        Hold(sky);
        LetGo();
        FramesUntil(() => cell.TileId == Wood);
        Click(Hud.skin.Find("hands/[CLK]revoke")!);
        Assert.True(cell.IsEmpty);
    }

    /// <summary>Between two walking keys he stands still for a few frames.</summary>
    [Fact]
    public void TheListOfNearbyThingsKeepsHisChoiceOverAChestAndDoesNotFlashAsHeTurns()
    {
        var feet = Grid.At(Entities.UnitBox(Player).Center);
        foreach (int side in (int[])[-2, 2]) Footprint.For(feet.Offset(0, side), Chest).Write();
        Seconds(0.5f);
        var list = Node<SceneMain>("interactiveScrollView");
        list.Get<CraftingItemScrollView>()!.SelectIndex(1);
        Strike(Key.E);
        Assert.False(list.ActiveInHierarchy);
        Strike(Key.E);
        Assert.Equal(1, World.GetSystem<PlayerInteractiveGetSystem>().selectedIndex);

        InputFeed.Press(Key.A);
        Frames(3);
        InputFeed.Release(Key.A);
        Frames(4);
        Assert.Equal((true, 0), (list.ActiveInHierarchy, list.Get<OpacityGroup>()!.Alpha));
        Frames(4);
        Assert.Equal(1, list.Get<OpacityGroup>()!.Alpha);
    }

    [Fact]
    public void PicksOfOneKindShareARowThatGoesByItself()
    {
        for (int pick = 0; pick < 5; pick++) Bag.PickItem(Wood, 1);
        Seconds(1);
        var list = Hud.skin.GetInChildren<UIPickTip>()!.Object;
        Assert.Equal("木头 x5", Assert.Single(list.AllInChildren<Label>()).Text);
        Seconds(1.5f);
        Assert.Empty(list.Children);
    }

    [Fact]
    public void PressesAwayFromTheEdgesAreTheWorlds()
    {
        const int Edge = 110, ButtonsAtTheRight = 280, Step = 20;
        for (int x = Edge; x < Screen.Width - ButtonsAtTheRight; x += Step)
            for (int y = Edge; y < Screen.Height - Edge; y += Step)
                Assert.Null(Pointers.NodeAt(new(x, y))?.Path);
    }

    [Fact]
    public void ARestingMouseTellsOfAnItemAndAClickStillTakesIt()
    {
        const int TorchSlot = 2;
        Strike(Key.Tab);
        InputFeed.MoveMouse(Middle(Slot(TorchSlot)));
        Seconds(1);
        Assert.Equal("火把", Text(Node<PanelItemInfo>("NameT")));
        InputFeed.MoveMouse(InTheWorld);
        Seconds(1);
        Assert.Null(Views.GetActiveView<PanelItemInfo>());

        InputFeed.MoveMouse(Middle(Slot(TorchSlot)));
        Seconds(1);
        Click(Slot(TorchSlot));
        Assert.Equal(TorchSlot, Bag.ItemSelectItemIndex);
    }

    [Fact]
    public void AnItemsCardGoesWithItsLastPiece()
    {
        Bag.GetItem(WoodSlot)!.ItemCount = 1;
        Strike(Key.Tab);
        Click(Slot(WoodSlot));
        Assert.NotNull(Views.GetActiveView<PanelItemInfo>());

        Bag.GetItem(WoodSlot)!.OnUse();
        Seconds(1);
        Assert.Null(Views.GetActiveView<PanelItemInfo>());
    }

    [Fact]
    public void AnItemsCardGoesWhenThePlayerDies()
    {
        Strike(Key.Tab);
        Click(Slot(WoodSlot));
        Entities.Harm(Player, 999, DamageType.Physical, PlayerDeathCause.Normal);
        Seconds(1);
        Assert.Null(Views.GetActiveView<PanelItemInfo>());
    }

    [Fact]
    public void AClickThatEndsAsTheBagClosesTakesTheItemAndLeavesNoCard()
    {
        Strike(Key.Tab);
        Hold(Middle(Slot(WoodSlot)));
        InputFeed.Press(Key.Tab);
        Frames(2);
        LetGo();
        Seconds(1);
        Assert.Equal(WoodSlot, Bag.ItemSelectItemIndex);
        Assert.Null(Views.GetActiveView<PanelItemInfo>());
    }

    [Fact]
    public void AFrameRefusesASealedSpellAndItsUseEndsWithThePanel()
    {
        var cell = Grid.At(Entities.UnitBox(Player).Center).Offset(3, 0);
        Bag.SetItem(FreeSlot, ItemProxy.CreateBoundMagicItem(EnchantmentConst.EmptyScrollItemId, 1, 60000000));
        new SetSingleItemArgs(cell, _ => Assert.Fail("Nothing was chosen.")).Show();
        Seconds(1);
        Click(Slot(FreeSlot));
        Assert.Equal("这个摆不上去", LastTip);
        Views.Escape();
        Assert.True(cell.Has<ThornveilTileComponent.TileInteractiveEndComponent>());
    }

    [Fact]
    public void TheDevelopersPanelsDoNotExistForAPlayer()
    {
        Hud.CheatSwtch();
        Assert.Null(Hud.skin.FindDeep("[CLK]Invincible"));
    }

    [Fact]
    public void ADeveloperPagesThroughTheItemsAndTravelsRoundTheWorld()
    {
        Developer.IsOn = true;
        Views.DestroyPassingViews();
        Seconds(0.5f);
        Views.ShowView<SceneMain>();
        Seconds(0.5f);
        Strike(Key.Escape);
        Click(Node<PanelGameSettings>("[CLK]cheat"));
        Strike(Key.Escape);
        Seconds(0.5f);

        foreach (string button in (string[])["Up", "Up", "Down", "Down"]) Click(Node<SceneMain>($"[CLK]ItemPage{button}"));
        Assert.Equal(ConfigManager.Instance.ItemDataMap.Values.Select(item => item.Id).Order().Take(10),
            Bag.Items.Take(10).Select(item => item.ItemId));

        float start = Units.LocalPlayerPosition.X;
        Hold(Middle(Node<SceneMain>("[CLK]GMR")));
        LetGo();
        Assert.Equal((start + 200) % Grid.Width, Units.LocalPlayerPosition.X, tolerance: 1);
    }

    [Fact]
    public void TheDevelopersLoadoutsHoldOnlyItemsThatExist()
    {
        Action[] loadouts =
            [TestThornveil.SetItemList1, TestThornveil.SetItemList2, TestThornveil.SetItemList3, TestThornveil.SetItemList4];
        foreach (var fillBag in loadouts)
        {
            fillBag();
            Assert.Empty(Bag.Items.Where(item => !item.IsEmpty && item.ItemData.IsEmpty).Select(item => item.ItemId));
        }
    }

    [Fact]
    public void TheCardFollowsTheChainOfQuestsAndGoesWithTheLast()
    {
        var quests = QuestTaskProxy.Instance;
        var card = Node<SceneMain>("animaRoot");
        var rest = card.LocalPosition;
        var first = quests.lastModel!.info;
        QuestTaskProxy.Report(first.Type, first.Values.FirstOrDefault(), first.CompleteCount + 2);
        Assert.Contains($"（{first.CompleteCount}/{first.CompleteCount}）", Text(card.Find("countT")!));
        Assert.True(card.Find("iconRed")!.Active);

        while (quests.lastModel is { rewardGeted: false } quest)
        {
            Assert.Equal(quest.info.Title, Text(card.Find("descT")!));
            quests.SignRewardGeted(quest.id);
            Frames(7);
        }
        Seconds(1);
        Assert.Equal((false, rest), (card.ActiveInHierarchy, card.LocalPosition));
    }

    static SceneObject Slot(int index) => Hud.UiItemList[index].ItemGameObject;

    static string Count(int slot) => Text(Slot(slot).Find("Text")!);

    static string Text(SceneObject label) => label.ActiveInHierarchy ? label.Get<Label>()!.Text ?? "" : "";
}
