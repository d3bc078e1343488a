using Thornveil.Network;

namespace Thornveil.Tests;

public sealed class RoomContainerTests : UseFixture
{
    const int Tombstone = TileIds.TombStone, Smelter = 1017;

    readonly List<RoomReport> reports = [];

    static ContainerSyncSystem Sync => ContainerSyncSystem.Instance;

    static byte[] ChestWith(params ItemAmount[] stacks)
    {
        var chest = new TileChestData();
        foreach (var (slot, stack) in stacks.Index()) chest.AddItem(stack.ItemId, stack.Count, slot);
        return chest.InCode();
    }

    void EnterRoom(bool isHost)
    {
        ThornveilNetworkSession.Instance.SetSessionState(SessionState.InRoom, isHost);
        NetGameBootstrap.NotifyWorldPlayReady();
        NetGameManager.Instance!.Reported += reports.Add;
    }

    byte[]? Ask(string userId, Cell tile)
    {
        Sync.AnswerOpenRequest(userId, (short)tile.I, (short)tile.J);
        return reports.OfType<ContainerDataReport>().Last().Bytes;
    }

    [Theory]
    [InlineData(Chest)]
    [InlineData(Tombstone)]
    public void AContainerIsOnePlayersUntilHeGivesItBack(int tileId)
    {
        var chest = Build(tileId);
        Views.ShowView<SceneMain>();
        EnterRoom(isHost: true);
        Assert.NotNull(Ask("ann", chest));
        Assert.Null(Ask("bob", chest));
        ChestContainerSync.TryOpenPanel(chest);
        Assert.Equal((null, ContainerSyncSystem.OccupiedTip), (Views.GetActiveView<PanelChest>(), LastTip));

        Sync.ApplyGuestChange("ann", chest.I, chest.J, ChestWith(new ItemAmount(Apple, 3)));
        Sync.ApplyGuestChange("bob", chest.I, chest.J, []);
        Sync.Unlock(chest.I, chest.J, "bob");
        Assert.Null(Ask("bob", chest));

        Sync.UnlockAllContainersForUid("ann");
        ChestContainerSync.TryOpenPanel(chest);
        ChestContainerSync.TryOpenPanel(chest);
        Assert.Null(Ask("bob", chest));
        TilePanels.CloseAll();
        Assert.Equal(ChestWith(new ItemAmount(Apple, 3)), Ask("bob", chest));
    }

    [Fact]
    public void OneSlotOfAChestIsChangedOnlyByItsHolderAndOnlyIfItExists()
    {
        var chest = Build(Chest);
        EnterRoom(isHost: true);
        Ask("ann", chest);
        Sync.ApplyGuestSlotChange("ann", chest.I, chest.J, slot: 0, Apple, 3);
        Sync.ApplyGuestSlotChange("ann", chest.I, chest.J, slot: OpenChest.Capacity, Apple, 4);
        Sync.ApplyGuestSlotChange("bob", chest.I, chest.J, slot: 0, Sword, 5);
        Assert.Equal(ChestWith(new ItemAmount(Apple, 3)), chest.ExtraData);
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void OnlyAGuestReportsASlot(bool isHost)
    {
        var chest = Build(Chest);
        EnterRoom(isHost);
        ChestContainerSync.ReportSlotChanged(chest, slot: 2, new(Apple, 3));
        Assert.Equal(isHost ? [] : [new ContainerSlotReport(0, 10, 2, new(Apple, 3))], reports);
    }

    [Fact]
    public void AGuestOpensOnlyWhatHeAskedForLastAndSendsNothingButTheKeyOnClosing()
    {
        var chest = Build(Chest);
        var table = Build(EnchantmentTable, column: 20);
        EnterRoom(isHost: false);
        ChestContainerSync.TryOpenPanel(chest);
        EnchantmentContainerSync.TryOpenPanel(table);
        Sync.NotifyContainerData(chest.I, chest.J, success: true, []);
        Assert.DoesNotContain(Views.GetPanelViews_Active(), view => view is PanelChest or PanelEnchantment);

        Sync.NotifyContainerData(table.I, table.J, success: true, new TileEnchantmentExtraData().InCode());
        Views.GetActiveView<PanelEnchantment>()!.HideSelf();
        RoomReport[] expected =
        [
            new OpenContainerReport(0, 10), new OpenContainerReport(0, 20),
            new CloseContainerReport(0, 10), new CloseContainerReport(0, 20),
        ];
        Assert.Equal(expected, reports);
    }

    [Fact]
    public void AGuestGivesBackAContainerThatTurnsOutToBeOfAnotherKind()
    {
        var table = Build(EnchantmentTable);
        EnterRoom(isHost: false);
        EnchantmentContainerSync.TryOpenPanel(table);
        table.Write(TileTypeConst.Chest, 0);
        Sync.NotifyContainerData(table.I, table.J, success: true, ChestWith(new ItemAmount(Apple, 3)));

        Assert.Null(Views.GetActiveView<PanelEnchantment>());
        Assert.IsType<CloseContainerReport>(reports[^1]);
    }

    [Fact]
    public void TheHostWorksATableOnlyWhileSomebodyHoldsIt()
    {
        var table = Build(EnchantmentTable);
        var swords = new TileEnchantmentExtraData { slots = [new(Sword, 30), new(Sword, 40), default], receivedTime = 9.5f };
        Tiles.SetTileExtraData(table.I, table.J, swords.InCode());
        EnterRoom(isHost: true);
        Seconds(1);
        Assert.Equal(swords.InCode(), Ask("ann", table));

        Seconds(1);
        Assert.Equal(new(Sword, 70), new TileEnchantmentExtraData(table.ExtraData).Output);
        Assert.Equal("ann", reports.OfType<ContainerProgressReport>().First().UserId);
    }

    [Fact]
    public void AGuestCannotTakeFuelTwiceWhileOldNewsShowsIt()
    {
        var tile = Build(Furnace);
        byte[] withCoal = new TileFurnaceExtraData { storeFuelItemId = Coal, storeFuelItemNum = 5 }.InCode();
        EnterRoom(isHost: false);
        var furnace = new OpenFurnace(tile);
        foreach (byte[] news in new[] { withCoal, withCoal, [], withCoal })
        {
            Tiles.SetTileExtraData(tile.I, tile.J, news);
            furnace.TakeFuel();
        }
        Assert.Equal(10, Bag.GetItemCount(Coal));
    }

    /// <summary>The host's counts in his own game as it happens.</summary>
    [Theory]
    [InlineData(true, 0), InlineData(false, 3)]
    public void AGuestsSmeltingCountsWhenHeTakesTheProducts(bool isHost, int counted)
    {
        const int IronRecipe = 202;
        var tile = Build(Furnace);
        Tiles.SetTileExtraData(tile.I, tile.J, new TileFurnaceExtraData { outputId = IronRecipe, outputTimes = 3 }.InCode());
        EnterRoom(isHost);
        new OpenFurnace(tile).Harvest();
        Assert.Equal(3, Bag.GetItemCount(IronIngot));
        Assert.Equal(counted, AchievementService.Instance.GetProgress(Smelter)?.Values.Sum() ?? 0);
    }

    [Fact]
    public void WhatAGuestSmeltsDoesNotCountForTheHost()
    {
        var tile = Build(Furnace);
        EnterRoom(isHost: true);
        Ask("ann", tile);
        Sync.ApplyGuestChange("ann", tile.I, tile.J, new TileFurnaceExtraData
        {
            srcItemId = IronOre,
            srcItemNum = 10,
            storeFuelItemId = Coal,
            storeFuelItemNum = 5,
        }.InCode());
        FramesUntil(() => new TileFurnaceExtraData(tile.ExtraData).outputTimes >= 1, maxFrames: 5000);
        Assert.Null(AchievementService.Instance.GetProgress(Smelter));
    }

    [Fact]
    public void ALongTombstoneSpillsWhatNoMessageCouldCarry()
    {
        var grave = Build(Tombstone);
        var swords = Enumerable.Range(1, 40).Select(wear => new ItemAmount(Sword, wear));
        Tiles.SetTileExtraData(grave.I, grave.J, ChestWith([.. swords]));
        EnterRoom(isHost: true);

        Assert.Equal(250, Ask("ann", grave)!.Length);
        Frames(4);
        Assert.Equal(15, Entities.Query().All<ThornveilUnitComponent.MapEntityPersistentComponent>().Count);
    }
}
