using Engine.Entities;
using Engine.Graphics;
using Engine.Input;
using Thornveil.Network;
using ThornveilPlayerSystem;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>The races and lies that the scenarios of real games cannot bring about at will.</summary>
public class SharedWorldTests : RoomFixture
{
    const int Brick = 110000, Obsidian = 110015, Apple = 70000000, Chest = 50000;
    const short Row = 480, Column = 50;

    static readonly C2H_TileStateChange RuneAsleep = new(Row, Column, TileTypeConst.Rune, TileStateConst.Rune_Stone_Earth);

    Cell Spot => Grid[Row, Column];

    [Fact]
    public void APileGoesWholeToTheFirstWhoClaimsIt()
    {
        BecomeHost();
        Admit("ann");
        Admit("bob");
        var statue = new ItemUnitComponent(ItemCreatureStatueModel.PETRIFICATION_STATUE_ITEM_ID, 1) { statueCreatureKind = 3 };
        uint pile = Units.CreateLocalItem(Spot.Center, ItemBlob.Write(statue));

        Say("bob", new C2H_EntityDespawn([pile, pile]));
        Say("ann", new C2H_EntityDespawn([pile]));

        var grant = Assert.Single(Assert.Single(Heard<H2P_EntityMessage>()).Rows);
        Assert.True(ItemBlob.TryRead(grant.Bytes, out var granted));
        Assert.Equal(statue, granted);
        Assert.Contains(SentTo("bob"), payload => payload[0] == 110);
        Assert.Contains(Heard<H2R_EntityDespawn>(), gone => gone.UnitIds.Contains(pile));
    }

    /// <summary>His bag fills only when the host answers, and what did not fit then would be thrown out and swept up.</summary>
    [Fact]
    public void AGuestClaimsNoMorePilesThanHisBagCanHold()
    {
        BecomeGuest();
        while (Bag.Items.Count(item => item.IsEmpty) > 1) Bag.PickItem(Sword, 10);
        foreach (uint id in (uint[])[5001, 5002])
            Say(HostUid, new H2R_EntitySpawn(new(
                id, UnitType.ITEM, 0, Units.LocalPlayerPosition, 0, Velocity: 0, 0, default, ItemBlob.Write(new(Sword, 10)))));
        Seconds(2);
        uint claimed = Assert.Single(Heard<C2H_EntityDespawn>()).UnitIds.Single();

        // Another was quicker, so there is space for the second.
        Say(HostUid, new H2R_EntityDespawn([claimed]));
        Seconds(2);
        Assert.Equal(2, Heard<C2H_EntityDespawn>().Count);
    }

    [Fact]
    public void APileThatIsRequestedAgainAfterADropIsMadeOnce()
    {
        BecomeHost();
        var ann = Admit("ann");
        var request = new C2H_EntitySpawn(
            ann.UnitId + 1, UnitType.ITEM, 0, Spot.Center, 0, Velocity: 1, 0, default, ItemBlob.Write(new(Apple, 1)));
        var hers = ChannelOf("ann");
        hers.Send(new MessageCodec().Write(request).ToArray());
        hers.Resend();
        Frames(2);
        Assert.Single(Heard<H2R_EntitySpawn>(), born => born.Unit.UnitType == UnitType.ITEM);
    }

    [Fact]
    public void AGuestCannotCrowdAnothersGrantOutOfTheChannel()
    {
        BecomeHost();
        Admit("ann");
        var bob = Admit("bob");
        ChannelOf("bob");
        Room.SendTo(bob, new H2P_PickItem([new(Apple, 1)]));

        byte[] chatter = new MessageCodec().Write(new C2H_EntityMessage(bob.UnitId, [])).ToArray();
        for (int n = 0; n < 11_000; n++) Relay.Post(RelayType.Host, "ann", chatter);
        Say("ann", new C2H_Chat(RoomChat.ChatTypeNormal, "好了"));
        FramesUntil(() => Heard<H2R_Chat>().Any(line => line.Content == "好了"));
        Relay.Sent.Clear();
        Room.Subject<Dealings>().With(bob).Resend();
        Frames();
        Assert.Single(Heard<H2P_PickItem>());
    }

    [Theory]
    [InlineData(3)]
    [InlineData(33)]
    [InlineData(30)]
    public void AGuestCannotRewriteACellByStatingIt(int message)
    {
        BecomeHost();
        Admit("ann");
        PutChest();
        byte[] before = Spot.ExtraData;

        if (message == 3) Say("ann", new C2H_TileChanged(IsPlace: true, Row, Column, 11, 15, Obsidian, 1));
        if (message == 33) Say("ann", new C2H_TileStateChange(Row, Column, TileTypeConst.Empty, 0));
        if (message == 30)
            foreach (short stated in (short[])[TileTypeConst.Chest, TileTypeConst.Sign])
                Say("ann", new C2H_TileInfoChange(Row, Column, stated, Apples(99)));
        Frames(5);

        Assert.Equal(Chest, Spot.TileId);
        Assert.Equal(before, Spot.ExtraData);
    }

    [Theory]
    [InlineData(TileTypeConst.Chest, 24, 2, true)]
    [InlineData(TileTypeConst.Chest, 25, 2, false)]
    [InlineData(TileTypeConst.Chest, 0, -1, false)]
    [InlineData(TileTypeConst.Sign, 0, 2, false)]
    public void ASingleSlotIsWrittenOnlyWhereAChestHasOne(short tileType, byte slot, int count, bool isWritten)
    {
        BecomeHost();
        Admit("ann");
        PutChest(tileType);
        Say("ann", new C2H_OpenContainerReq(Row, Column));
        Say("ann", new C2H_ContainerItemChanged(Row, Column, slot, Apple, count));
        Assert.Equal(isWritten, !Spot.ExtraData.SequenceEqual(Apples(3)));
    }

    [Fact]
    public void AWallIsWhatItsItemMakesWhateverTheGuestSays()
    {
        const int Wall = 20020000;
        BecomeHost();
        Admit("ann");
        Spot.Below.WriteWall(ConfigManager.GetWallTypeById(Wall));
        Say("ann", new C2H_WallChanged(IsPlace: true, Row, Column, WallType: 9, Wall));
        Frames(3);

        var told = Heard<H2R_WallChanged>().SelectMany(news => news.Rows).Single(row => row is (Row, Column, _, _));
        Assert.Equal((Wall, Spot.WallType), (Spot.WallId, told.Type));
    }

    [Fact]
    public void ARefusedPlacementIsTakenBackAlsoWhereTheHostHasNothing()
    {
        BecomeHost();
        Admit("ann");
        Say("ann", new C2H_TileChanged(IsPlace: true, Row, Column, TileTypeConst.Chest, 0, Chest, 1));

        Assert.Equal(Chest, Assert.Single(Heard<H2P_PlaceRejectedRefund>()).ItemId);
        Assert.Contains(Heard<H2R_TileChanged>().SelectMany(told => told.Rows), row => row is (Row, Column, 0, _, _));
    }

    /// <summary>She has changed her worn sword for the good one in a chest that is not hers to change.</summary>
    [Fact]
    public void TheSwordOfARefusedSwapGoesBackToHer()
    {
        BecomeHost();
        Admit("ann");
        PutChest();
        TileManager.Instance.SetTileExtraData(Row, Column, ChestOf(Sword, 90));
        Frames(4);

        Say("ann", new C2H_TileInfoChange(Row, Column, TileTypeConst.Chest, ChestOf(Sword, 20)));
        Assert.Equal([new(Sword, 20)], Assert.Single(Heard<H2P_PickItem>()).Rows);
    }

    /// <summary>Another version may have items that this one lacks.</summary>
    [Fact]
    public void WhatTheHostDoesNotKnowGoesBackIntoTheBagThatItHasLeft()
    {
        const int Frame = 220000, Novelty = 99999999;
        BecomeHost();
        var ann = Admit("ann");
        var scroll = new ItemUnitComponent(Novelty, 1, boundMagicId: 60000000);
        Tiles.PlaceTile(Row, Column, Frame, force: true);
        Frames(3);

        Say("ann", new C2H_TileChanged(IsPlace: true, Row, Column + 1, 99, 0, Novelty, 1));
        Say("ann", new C2H_WallChanged(IsPlace: true, Row, Column + 1, 99, Novelty));
        Say("ann", new C2H_EntitySpawn(
            ann.UnitId + 1, UnitType.ITEM, 0, Spot.Center, 0, Velocity: 1, 0, default, ItemBlob.Write(scroll)));
        var shown = new TileSingleContainerEventData { itemId = Novelty, itemNum = 180 };
        Say("ann", new C2H_TileInfoChange(Row, Column, TileTypeConst.SingleContainer, shown.InCode()));
        Say("ann", new C2H_PlayerDeath(ann.UnitId, Spot.Center, 0, 0, 0, -1, -1, [new(Novelty, 7), new(Apple, 2)]));

        Assert.Equal([Novelty, Novelty], Heard<H2P_PlaceRejectedRefund>().Select(refund => refund.ItemId));
        Assert.Equal(
            [new(Novelty, 180), new(Novelty, 7)], Heard<H2P_PickItem>().SelectMany(given => given.Rows));
        ItemBlob.TryRead(Assert.Single(Assert.Single(Heard<H2P_EntityMessage>()).Rows).Bytes, out var returned);
        Assert.Equal(scroll, returned);
    }

    [Fact]
    public void OlderNewsDoesNotRefillAChestThatAGuestIsEmptying()
    {
        BecomeGuest();
        ConfirmDealings(0);
        PutChest();
        ChestContainerSync.TryOpenPanel(Spot);
        ConfirmDealings(1);
        Say(HostUid, new H2P_ContainerData(true, Row, Column, TileTypeConst.Chest, 0, Apples(3)));
        var chest = new OpenChest(Spot);
        int had = Bag.GetItemCount(Apple);

        chest.Take(slot: 0, pieces: 1);
        chest.Take(slot: 0, pieces: 2);
        ConfirmDealings(2);
        Say(HostUid, new H2R_TileInfoChange([new(Row, Column, TileTypeConst.Chest, Apples(2))]));
        chest.Take(slot: 0, pieces: 2);

        Assert.Equal(had + 3, Bag.GetItemCount(Apple));
    }

    [Fact]
    public void ABlockWhoseWishWasLostWithTheLineIsAskedForAgain()
    {
        var copy = BecomeGuest();
        ConfirmDealings(0);
        Bag.PickItem(Brick, 2);
        Assert.True(PlayerTileEdits.TryPlace(Spot, Bag.Items.First(item => item.ItemId == Brick)));
        Frames(5);
        Assert.Equal((Brick, 1), (Spot.TileId, Bag.GetItemCount(Brick)));

        Replay(copy);
        Frames(10);

        Assert.Equal((0, 1, 2), (Spot.TileId, Bag.GetItemCount(Brick), Heard<C2H_TileChanged>().Count));
    }

    [Fact]
    public void AGuestDigsABlockOnceAndWaitsForTheHost()
    {
        const int Mud = 10000;
        BecomeGuest();
        ConfirmDealings(0);
        Seconds(1);
        var block = Grid.At(Entities.Get<Position>(Player).XY + new Vector2(1.5f, 0.5f));
        block.Write(ConfigManager.GetTileTypeById(Mud), state: 0);
        Frames(5);

        InputFeed.MoveMouse(Camera.Main!.WorldToScreen(block.Center));
        GameAction.Dig.Press();
        int frames = 5;
        for (; Heard<C2H_TileChanged>().Count == 0; frames++) Frames(1);
        Frames(frames);
        Assert.Single(Heard<C2H_TileChanged>());

        // On an uneven line he hears in one frame that it is gone and what has fallen into its place.
        foreach (short type in (short[])[TileTypeConst.Empty, block.Type])
            Relay.Post(RelayType.Room, HostUid, new MessageCodec().Write(
                new H2R_TileChanged([new((short)block.I, (short)block.J, type, 0, [])])));
        Frames(frames);
        GameAction.Dig.Release();
        Assert.Equal(2, Heard<C2H_TileChanged>().Count);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AContainerWaitsForAGuestWhoseMovesMayStillCome(bool hasChannel)
    {
        BecomeHost();
        Admit("ann");
        Admit("bob");
        PutChest();
        if (hasChannel) Say("ann", new C2H_ChannelNote(new(0, 0)));
        ContainerSyncSystem.Instance.AnswerOpenRequest("ann", Row, Column);

        foreach (string news in (string[])[ControlEventName.UserOffline, ControlEventName.UserLeft])
        {
            Relay.Announce(news, "ann");
            Say("bob", new C2H_OpenContainerReq(Row, Column));
        }
        Assert.Equal([true, !hasChannel, true], Heard<H2P_ContainerData>().Select(answer => answer.Success));
    }

    /// <summary>
    /// She has put an apple in, and another, and the host no longer knows that she has the chest open. She can have had only
    /// one open, so what she says of others is not believed.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AHostWhoWasRestartedLosesNothingThatIsPutIntoAChest(bool openedMeanwhile)
    {
        BecomeHost();
        Say("ann", Introduction("ann", unitId: 10001));
        PutChest();
        if (openedMeanwhile) ContainerSyncSystem.Instance.AnswerOpenRequest("bob", Row, Column);

        var other = Grid[Row, Column + 10];
        TileManager.Instance.SetTileTypeAndState(other.I, other.J, TileTypeConst.Chest, 0);
        TileManager.Instance.SetTileExtraData(other.I, other.J, Apples(3));
        Frames(4);

        var hers = ChannelOf("ann");
        foreach (var (column, apples) in ((int, int)[])[(Column, 4), (Column, 5), (other.J, 0)])
        {
            var move = new C2H_TileInfoChange(Row, (short)column, TileTypeConst.Chest, Apples(apples));
            hers.Send(new MessageCodec().Write(move).ToArray());
            Frames(2);
        }
        Assert.Equal(Apples(openedMeanwhile ? 3 : 5), Spot.ExtraData);
        Assert.Equal(Apples(3), other.ExtraData);
        Assert.Equal(openedMeanwhile ? 2 : 0, Heard<H2P_PickItem>().SelectMany(given => given.Rows).Sum(apples => apples.Count));
    }

    /// <summary>She has touched another, which had this id then.</summary>
    [Fact]
    public void AHostWhoWasRestartedGivesNobodyAPileThatHeHasNotTouched()
    {
        BecomeHost();
        uint pile = Units.CreateLocalItem(Spot.Center, ItemBlob.Write(new(Apple, 3)));
        byte[] claim = new MessageCodec().Write(new C2H_EntityDespawn([pile])).ToArray();
        Say("ann", Introduction("ann", unitId: 10001));
        var hers = ChannelOf("ann");
        hers.Send(claim);
        Confirm("ann");
        Assert.Empty(Heard<H2P_EntityMessage>());

        hers.Send(claim);
        Frames(2);
        Assert.Single(Heard<H2P_EntityMessage>());
    }

    [Fact]
    public void FruitThatTwoGuestsPickFallsOnce()
    {
        const int AppleTree = 30002;
        BecomeHost();
        Admit("ann");
        Admit("bob");
        TileManager.Instance.PlaceTile(Row, Column, AppleTree, force: true);
        Frames(4);
        var fruit = new TileFruitData { fruitItemId = Apple, fruitItemCount = 3 };
        TileManager.Instance.SetTileExtraData(Row, Column, fruit.InCode());
        Frames(2);

        foreach (string uid in (string[])["ann", "bob"])
            Say(uid, new C2H_TileInfoChange(Row, Column, TileTypeConst.Tree, new TileFruitData().InCode()));
        Frames(5);

        Assert.Equal(3, Units.Units.Values.Select(Entities.GetOrDefault<ItemUnitComponent>).Sum(pile => pile.count));
        Assert.False(new TileFruitData(Heard<H2R_TileInfoChange>()[^1].Rows[0].ExtraData).HasFruit);
    }

    [Fact]
    public void ARuneStoneIsGrantedToItsFirstReaderAlone()
    {
        BecomeHost();
        Admit("ann");
        Admit("bob");
        PutRuneStone();

        foreach (string uid in (string[])["bob", "ann"]) Say(uid, RuneAsleep);

        Assert.Single(Heard<H2R_TileStateChange>());
        Assert.Contains(SentTo("bob"), payload => payload[0] == 73);
    }

    [Fact]
    public void ARuneStoneWhoseReaderLeavesWithoutHisGiftWakesAgain()
    {
        BecomeHost();
        Admit("ann");
        PutRuneStone();
        int awake = Spot.TileId;
        ChannelOf("ann").Send(new MessageCodec().Write(RuneAsleep).ToArray());
        Frames(4);
        Assert.Equal(awake - 1, Spot.TileId);

        Relay.Announce(ControlEventName.UserLeft, "ann");
        Frames(4);
        Assert.Equal(awake, Spot.TileId);
    }

    [Fact]
    public void AGuestGetsARuneStonesGiftOnlyWithTheGrantAndOnlyOnce()
    {
        const int EarthDust = 40000050;
        BecomeGuest();
        PutRuneStone();
        var unrewarded = Possessions();

        TileManager.Instance.Interactive(Spot.Entity);
        Frames(5);
        Assert.Equal(unrewarded, Possessions());

        // The grant was lost with the line, and the stone is dug before it comes again.
        Say(HostUid, new H2R_TileChanged([new(Row, Column, TileTypeConst.Empty, 0, [])]));
        Say(HostUid, new H2R_TileStateChange([RuneAsleep]));
        Assert.True(Spot.IsEmpty);
        var rewarded = Possessions();
        Assert.NotEqual(unrewarded, rewarded);

        Say(HostUid, new H2R_TileStateChange([RuneAsleep]));
        Assert.Equal(rewarded, Possessions());

        (int, int) Possessions() => (Bag.GetItemCount(EarthDust), MagicProxy.Instance.itemMagicModelList.Count);
    }

    [Fact]
    public void ASpawnPointBeyondTheEdgeIsBroughtBackInAndEndsNoDuel()
    {
        BecomeHost();
        Admit("ann");
        Room.Subject<Combat>().RequestSetAllowPvp(true);
        Say("ann", new C2H_SetSpawnPoint(Row, 3000));

        var answer = Heard<H2P_PlayerInfoAck>()[^1];
        Assert.Equal((Row, Grid.Width - 1, true), (answer.SpawnI, answer.SpawnJ, answer.AllowPvp));
    }

    [Fact]
    public void WaterFallsOnAGuestUntilTheCellBelowIsFull()
    {
        BecomeGuest();
        Spot.Below.Below.Write(TileTypeConst.NormalBlock, TileStateConst.OBSIDIAN_BLOCK);
        Say(HostUid, new H2R_LiquidUpdate([new(Row, Column, LiquidKind.Water, 90)]));
        Assert.Equal((0, 90), (Spot.Water, Spot.Poured(LiquidKind.Water)));

        Say(HostUid, new H2R_LiquidUpdate([new(Row - 1, Column, LiquidKind.Water, 255)]));
        Assert.Equal((90, 0, 255), (Spot.Water, Spot.Poured(LiquidKind.Water), Spot.Below.Water));
    }

    [Fact]
    public void WaterComesToRestWhenAGuestHearsOfTheBlockBelowAfterwards()
    {
        BecomeGuest();
        Say(HostUid, new H2R_LiquidUpdate([new(Row, Column, LiquidKind.Water, 90)]));
        Say(HostUid, new H2R_TileChanged([new(Row - 1, Column, TileTypeConst.NormalBlock, TileStateConst.OBSIDIAN_BLOCK, [])]));
        Frames(4);
        Assert.Equal((90, 0), (Spot.Water, Spot.Poured(LiquidKind.Water)));
    }

    [Fact]
    public void AStreamMakesWavesOnAGuestWhereItMeetsAPool()
    {
        BecomeGuest();
        Spot.Below.Below.Write(TileTypeConst.NormalBlock, TileStateConst.OBSIDIAN_BLOCK);
        List<Vector2> waves = [];
        World.GetSystem<ThornveilTileSystem.LiquidWaterUpdateSystem>().Splashed += (place, _) => waves.Add(place);
        Say(HostUid, new H2R_LiquidUpdate([new(Row, Column, LiquidKind.Water, 90), new(Row + 1, Column, LiquidKind.Water, 90)]));
        Assert.Empty(waves);

        Say(HostUid, new H2R_LiquidUpdate([new(Row - 1, Column, LiquidKind.Water, 100)]));
        Assert.Equal([new(Column + 0.5f, Row - 1)], waves.Distinct());
    }

    [Fact]
    public void AnotherPlayersDiveSplashesOnce()
    {
        const int MiddleSplash = 301;
        BecomeHost();
        var ann = Admit("ann");
        foreach (var cell in Grid.Box(Row - 9, Column - 2, 10, 5)) cell.WriteLiquids(byte.MaxValue, 0);
        List<int> effects = [];
        World.GetSystem<ThornveilEffectSystem.EffectCreateSystem>().Requested += effect => effects.Add(effect.effectId);
        for (int tick = 0; tick < 12; tick++)
            Say("ann", new C2H_PlayerState(new(ann.UnitId, new(Column + 0.5f, Row + 6 - tick), new(0, -30), 0, 0) { Hp = 60 }));
        Assert.Single(effects, id => id == MiddleSplash);
    }

    static byte[] Apples(int count) => ChestOf(Apple, count);

    static byte[] ChestOf(int itemId, int count)
    {
        var chest = new TileChestExtraData();
        chest.Expansion(OpenChest.Capacity);
        chest.SetChestData(0, itemId, count);
        return chest.InCode();
    }

    void PutRuneStone()
    {
        const int EarthStone = 240001;
        TileManager.Instance.PlaceTile(Row, Column, EarthStone, force: true);
        Frames(4);
    }

    void PutChest(short tileType = TileTypeConst.Chest)
    {
        TileManager.Instance.SetTileTypeAndState(Row, Column, tileType, 0);
        TileManager.Instance.SetTileExtraData(Row, Column, Apples(3));
        Frames(4);
    }
}
