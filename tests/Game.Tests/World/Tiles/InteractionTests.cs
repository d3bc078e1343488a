using Thornveil.Network;
using ThornveilAudioSystem;
using ThornveilTileComponent;
using ThornveilTileSystem;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

public sealed class InteractionTests : UseFixture
{
    const int Sign = 40000, BarnDoor = 210003, Frame = 220001, StoneOfRecall = 200016;
    const int EarthStone = 240001, EarthDust = 40000050, Calendar = 190015, Stable = 200012;

    static readonly int Gate = ConfigManager.GetTileIdByTypeAndState(TileTypeConst.FortressChamberGate, 0);

    [Fact]
    public void ADoorOpensAndTurnsWithoutForgettingTheOther()
    {
        var door = Build(BarnDoor);
        Tiles.ChangeShape(door.Entity);
        Tiles.Interactive(door.Above.Entity);
        Assert.Equal([ConfigManager.Instance.GetAudioDataByAudioId(15).AudioUrl], Sounds());
        Frames(2);
        Assert.Equal(192, door.Shape);

        Tiles.Interactive(door.Entity);
        Assert.Equal([ConfigManager.Instance.GetAudioDataByAudioId(14).AudioUrl], Sounds());
        Frames(2);
        Assert.Equal(128, door.Shape);

        IEnumerable<SoundList> Sounds() =>
            Entities.Query().All<Sound3DCreateEvent>().ToList().Select(sound => Entities.Get<Sound3DCreateEvent>(sound).audioUrl);
    }

    [Fact]
    public void ALampIsSwitchedAloneAndForTheRoom()
    {
        var lamp = Build(Torch);
        Tiles.Interactive(lamp.Entity);
        Assert.Equal([0], lamp.ExtraData);

        var reports = Host();
        Tiles.Interactive(lamp.Entity);
        Assert.Equal([1], lamp.ExtraData);
        Assert.Equal([1], Assert.IsType<TileReport.ExtraData>(Assert.Single(reports)).Bytes);
    }

    [Fact]
    public void ASignIsWrittenReadAndRewritten()
    {
        var sign = Build(Sign);
        foreach (string refused in new[] { "  ", "a*b" })
        {
            Tiles.Interactive(sign.Entity);
            Answer<PanelInputDialog>(refused);
            Assert.Empty(sign.ExtraData);
        }

        Tiles.Interactive(sign.Entity);
        Answer<PanelInputDialog>(" 你好 ");
        Assert.Equal("你好", new TileSignExtraData(sign.ExtraData).message);

        Tiles.Interactive(sign.Entity);
        Answer<PanelAlert>();
        Answer<PanelInputDialog>("再见");
        Assert.Equal("再见", new TileSignExtraData(sign.ExtraData).message);
    }

    [Fact]
    public void ASignThatIsSavedUnchangedKeepsItsLines()
    {
        var sign = Build(Sign);
        Tiles.Interactive(sign.Entity);
        Answer<PanelInputDialog>("北边有矿\r\n小心熔岩");
        Tiles.Interactive(sign.Entity);
        Answer<PanelAlert>();
        Answer<PanelInputDialog>();
        Assert.Equal("北边有矿\n小心熔岩", new TileSignExtraData(sign.ExtraData).message);
    }

    [Fact]
    public void ALateAnswerDoesNotReachTheTileThatCameInstead()
    {
        var sign = Build(Sign);
        Tiles.Interactive(sign.Entity);
        Build(Chest);
        FramesUntil(() => Views.GetActiveView<PanelInputDialog>() is null);
        Assert.Empty(sign.ExtraData);

        var picker = new TileSingleContainerInteractiveEvent(Build(Frame));
        Bag.PickItem(Apple, 2);
        Build(Chest);
        picker.OnClickCallAlertBack(Bag.Items[0]);
        Assert.Equal((2, 0), (Bag.GetItemCount(Apple), sign.ExtraData.Length));
    }

    /// <summary>Otherwise he would give up the world with his grave in it, from his bed at home.</summary>
    [Theory]
    [InlineData("he stays", true)]
    [InlineData("he dies", false)]
    [InlineData("he is thrown far away", false)]
    [InlineData("he dies while it closes", false)]
    public void TheGateAsksOnlyWhoeverStandsAtIt(string then, bool leads)
    {
        int journeys = 0;
        Requests.ChangeWorld = () => journeys++;
        var player = BringPlayer();
        Tiles.Interactive(Build(Gate).Entity);
        FramesUntil(() => Views.GetActiveView<PanelAlert>()?.state == VState.appeared);
        var question = Views.GetActiveView<PanelAlert>()!;
        if (then == "he dies") Entities.Add<UnitDieComponent>(player);
        if (then == "he is thrown far away") Entities.PlaceUnit(player, new(30, 0));
        Frames();

        question.OnClickEvent(question.skin.FindDeep("[CLK]BtnRight")!);
        if (then == "he dies while it closes") Entities.Add<UnitDieComponent>(player);
        FramesUntil(() => question.state >= VState.disappeared);
        Frames(3);
        Assert.Equal(leads, journeys == 1);
    }

    [Fact]
    public void ReadingARuneStoneCountsForItsQuest()
    {
        const byte RuneQuest = 24;
        QuestTaskProxy.Instance.Read([0, 0, 0, RuneQuest, 0, 0, 0, 0, 0]);
        Tiles.Interactive(Build(EarthStone).Entity);
        Assert.True(QuestTaskProxy.Instance.lastModel!.completed);
    }

    [Fact]
    public void RuneStonesTeachEachSpellOnceThenGiveDustAndFallAsleepWhole()
    {
        for (int reading = 0; reading < 30; reading++)
        {
            var stone = Build(EarthStone);
            int before = Bag.GetItemCount(EarthDust), known = MagicProxy.Instance.itemMagicModelList.Count;
            Tiles.Interactive(stone.Above.Entity);
            Tiles.Interactive(stone.Entity);
            var dust = Bag.GetItemCount(EarthDust) - before;
            var spells = MagicProxy.Instance.itemMagicModelList.Count - known;
            Assert.True((dust, spells) is (0, 1) or ( >= 3 and <= 5, 0));

            Frames(2);
            Tiles.RepairCrossTileLinksAround(stone.I, stone.J);
            Assert.True(CrossTileLinks.IsWhole(stone) && stone.State == TileStateConst.Rune_Stone_Earth);
        }
        Assert.Equal(4, MagicProxy.Instance.itemMagicModelList.Count);

        for (int slot = 0; slot < ItemProxy.CAPACITY; slot++) Bag.SetItemWithOutCheck(slot, ItemProxy.CreateItem(Apple, 1));
        var unread = Build(EarthStone);
        Tiles.Interactive(unread.Entity);
        Assert.False(unread.IsChanging);
    }

    [Fact]
    public void TheStoneOfRecallMovesTheSpawnPoint()
    {
        var stone = Build(StoneOfRecall);
        Tiles.Interactive(stone.Entity);
        Assert.Equal(stone.Corner, CurrentWorld.Instance.GetLocalPlayerBirthPos());
    }

    [Fact]
    public void EveryTileThatInvitesAUseAnswersItAndLeavesThePlayerFree()
    {
        var player = BringPlayer();
        Complaints.Clear();
        foreach (var tile in ConfigManager.Instance.TileDataMap.Values.Where(tile => tile.CanInteractive))
        {
            var root = Build(tile.Id, column: 30);
            Tiles.ChangeShape(root.Entity);
            Tiles.Interactive(root.Entity);
            Frames(2);
            Tiles.AddTileInteractiveEndComponent(root.I, root.J);
            Facade.Instance.ViewCore.HideAllPanelViews();
            Frames(2);
            Assert.False(Entities.Has<InteractivingComponent>(player), tile.Name);
        }
        Assert.Empty(Complaints);
    }

    [Fact]
    public void EveryUseIsHeardOnce()
    {
        BringPlayer();
        World.GetSystem<AudioCreateEventCollectSystem>().Enabled = false;
        foreach (var tile in ConfigManager.Instance.TileDataMap.Values)
        {
            if (tile is { InteractiveAudio: 0 } or { Id: Stable }) continue;
            var root = Build(tile.Id);
            if (tile.GenFruits) root.Add(new TileExtraDataChangeComponent(new TileFruitData(Apple, 1).InCode()));
            var audio = ConfigManager.Instance.AudioDataMap[tile.InteractiveAudio].AudioUrl;
            Bag.ClearItemList();
            int before = Heard();
            Tiles.Interactive(root.Entity);
            Frames(30);
            Facade.Instance.ViewCore.HideAllPanelViews();
            Frames(30);
            Assert.Equal((tile.Name, 1), (tile.Name, Heard() - before));

            int Heard() => Entities.Query().All<Sound3DCreateEvent>().ToList()
                .Count(sound => Entities.Get<Sound3DCreateEvent>(sound).audioUrl.Equals(audio));
        }
    }

    [Fact]
    public void ADoorPushedInTwoFramesRunningEndsClosed()
    {
        var door = Build(BarnDoor);
        Tiles.Interactive(door.Entity);
        Frames(1);
        Tiles.Interactive(door.Entity);
        Frames(3);
        Assert.Equal(0, door.Shape);

        DoorShapeNetUtil.ApplyDoorShapeByNet(0, (short)door.J, TileTypeConst.Door, TileFacingRules.DoorOpenShapeMask);
        Frames(2);
        Assert.True(TileDoorShapeData.IsOpen(door.Shape));
    }

    [Fact]
    public void TheCalendarTellsTheDay()
    {
        Tiles.Interactive(Build(Calendar).Entity);
        Assert.Equal($"当前天数: {World.GetSystem<ThornveilWorldSystem.WorldTimeSystem>().WorldDay}", LastTip);
    }

    [Fact]
    public void ATreeShakesWhileItsCrownIsDugAndABrickDoesNot()
    {
        var tree = Build(AppleTree);
        Tiles.AddTileGoAtTileIndex(tree.Index, TileViews.Place(tree, isSnowy: false)!);
        var view = Assert.IsType<TreeSurfaceController>(Tiles.ViewOf(tree));

        Assert.True(TilePlantDigVisualUtil.ApplyDigStart(tree.I + 2, tree.J));
        Assert.Equal(TreeSurfaceController.AnimationType.Shake, view.LoopAnimation);
        TilePlantDigVisualUtil.ApplyDigEnd(tree.I + 2, tree.J);
        Assert.Equal(TreeSurfaceController.AnimationType.Idle, view.LoopAnimation);
        Assert.False(TilePlantDigVisualUtil.ApplyDigStart(0, Build(Brick, column: 20).J));
    }

    [Fact]
    public void OnlyTheSelectedTileKeepsItsMark()
    {
        var kept = Build(Sign);
        var left = Build(Sign, column: 20);
        kept.Add<TileInteractSelectedComponent>();
        left.Add<TileInteractSelectedComponent>();
        World.GetSystem<InteractiveTileSystem>().Select(kept);
        Frames(2);
        Assert.Equal((true, false), (kept.Has<TileInteractSelectedComponent>(), left.Has<TileInteractSelectedComponent>()));
    }
}
