using Engine.Entities;
using Engine.Hosting;
using Thornveil.Network;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>The limits that keep a villain in check never silence anybody else, whatever he does to others.</summary>
public class HonestGuestTests : RoomFixture
{
    const int StacksInAGrave = 25;

    [Fact]
    public void WhoWoundsHimselfInAnothersNamePaysHimself()
    {
        BecomeHost();
        var ann = Admit("ann");
        var bob = Admit("bob");
        float push = 0;
        for (int frame = 0; frame < 60 * 30; frame++)
        {
            for (int n = 0; n < 16; n++)
                Post("ann", new C2H_HurtData(bob.UnitId + 7, ann.UnitId, 0, 0, Damage: 0, new(push += 0.001f, 0), 0, default));
            Frames();
        }
        Assert.InRange(UsedBy("bob"), 0, 0.01);
        Assert.InRange(UsedBy("ann"), 0.5, 2);
    }

    [Fact]
    public void WhoJoinsAfterAVillainOwesNothing()
    {
        BecomeHost();
        Admit("ann");
        Room.Accounts.Of("ann").Credit.CountSent(int.MaxValue / 2);
        Relay.Announce("room.user.left", "ann");
        Admit("bob");
        Assert.InRange(UsedBy("bob"), 0, 0.01);

        // But she herself still has her debt, which she can pay off in a minute.
        Say("ann", Introduction("ann"));
        Assert.Equal(1, Room.HeldBack);
        Seconds(60);
        Assert.Contains("ann", Room.Guests.Keys);
    }

    /// <summary>While much of what he has said is still to be heard.</summary>
    [Theory]
    [InlineData(ControlEventName.UserOffline)]
    [InlineData(ControlEventName.UserLeft)]
    public void WhoIsSlowedAndComesBackLosesNothing(string news)
    {
        const int Thrown = 450;
        BecomeHost();
        var ann = Admit("ann");
        Admit("bob");
        var chest = Grid.At(ann.SpawnPlace + new Vector2(3, 20));
        Grid[chest.I, chest.J].Write(TileTypeConst.Chest, 0);
        Post("ann", new C2H_OpenContainerReq((short)chest.I, (short)chest.J));
        var apple = UnitManager.GetDropItemInfo(ItemIDConst.ITEM_ID_Apple, 1);
        for (int n = 0; n < Thrown; n++)
            Post("ann", new C2H_EntitySpawn(0, UnitType.ITEM, 0, ann.SpawnPlace, 0, Velocity: 1, 0, CreateType.None, apple));
        Post("ann", new C2H_ContainerItemChanged((short)chest.I, (short)chest.J, Slot: 0, ItemIDConst.ITEM_ID_Apple, Count: 2));
        Frames(5);
        Assert.NotEqual(0, Room.HeldBack);

        Relay.Announce(news, "ann");
        Seconds(5);
        if (news == ControlEventName.UserOffline) Relay.Announce(ControlEventName.UserOnline, "ann");
        Relay.Sent.Clear();
        Say("ann", Introduction("ann"));
        var back = Confirm("ann");
        Assert.Equal(news == ControlEventName.UserOffline, ann.UnitId == back.UnitId);
        Assert.Equal(2, Assert.Single(new TileChestData(chest.ExtraData).chestDataList).itemCount);

        // Her line has dropped, so the chest is anybody's again.
        Say("bob", new C2H_OpenContainerReq((short)chest.I, (short)chest.J));
        Assert.True(Heard<H2P_ContainerData>()[^1].Success);
    }

    /// <summary>Her line and the host's have each been silent for as long as a line may be, while she went on.</summary>
    [Fact]
    public void TheLastWordsOfTheQuickestAreAllHeard()
    {
        const int SecondsOfSilence = 2 * 13, PilesASecond = 25, TicksASecond = 30, Deaths = 6;
        BecomeHost();
        var ann = Admit("ann");
        var alive = new C2H_PlayerState(new(ann.UnitId, ann.SpawnPlace, default, 0, 0) { Hp = 60 });
        var apple = UnitManager.GetDropItemInfo(ItemIDConst.ITEM_ID_Apple, 1);
        for (int second = 0; second < SecondsOfSilence; second++)
        {
            for (int n = 0; n < PilesASecond; n++)
                Post("ann", new C2H_EntitySpawn(0, UnitType.ITEM, 0, ann.SpawnPlace, 0, Velocity: 1, 0, CreateType.None, apple));
            for (int n = 0; n < TicksASecond; n++) Post("ann", alive);
        }
        for (int death = 0; death < Deaths; death++)
        {
            Post("ann", new C2H_PlayerDeath(ann.UnitId, ann.SpawnPlace, 0, 0, 0, -1, -1, [new(ItemIDConst.ITEM_ID_Apple, 1)]));
            Post("ann", alive);
        }
        Relay.Announce(ControlEventName.UserLeft, "ann");

        FramesUntil(() => Room.Guests.Count == 0, 60 * 60);
        Frames(10);
        Assert.Equal(Deaths, Grid.Box(0, 0, Tiles.Height, Tiles.Width).Count(cell => cell.Type == TileTypeConst.TombStone));
    }

    /// <summary>After a lost fight the first to be back digs up everybody's grave, and then clears out the store.</summary>
    [Theory]
    [InlineData(TileTypeConst.TombStone, 6, 20)]
    [InlineData(TileTypeConst.Chest, 60, 20)]
    public void WhatLayInTheWorldCostsNothingWhenItIsDugUp(short holder, int count, int framesBetween)
    {
        BecomeHost();
        var ann = Admit("ann");
        var (_, i, j) = Grid.At(ann.SpawnPlace + new Vector2(3, 20));
        var chest = new TileChestData();
        foreach (var item in ConfigManager.Instance.ItemDataMap.Values.Where(item => item.CanStack).Take(StacksInAGrave))
            chest.AddItem(item.Id, 1, chest.chestDataList.Count);
        for (int n = 0; n < count; n++)
        {
            Grid[i, j].Write(holder, 0);
            Tiles.SetTileExtraData(i, j, chest.InCode());
            Frames(framesBetween);
            Post("ann", new C2H_TileChanged(IsPlace: false, (short)i, (short)j, holder, 0, 0, 0));
            FramesUntil(() => Grid[i, j].IsEmpty);
        }
        Say("ann", new C2H_Chat(RoomChat.ChatTypeNormal, "all there"));
        Assert.Equal(0, Room.HeldBack);
    }

    /// <summary>On 困难 he loses everything, fetches it, and dies on his way home.</summary>
    [Fact]
    public void EachDeathOfABadEveningHasItsGrave()
    {
        BecomeHost();
        var ann = Admit("ann");
        StackRow[] bag = [.. ConfigManager.Instance.ItemDataMap.Values.Where(item => item.CanStack).Take(40)
            .Select(item => new StackRow(item.Id, 1))];
        for (int death = 0; death < 12; death++)
        {
            Post("ann", new C2H_PlayerDeath(ann.UnitId, ann.SpawnPlace, 0, 0, 0, -1, -1, bag));
            Post("ann", new C2H_PlayerState(new(ann.UnitId, ann.SpawnPlace, default, 0, 0) { Hp = 60 }));
            for (int step = 0; step < 90; step++) App.Step(0.5);
        }
        Assert.Empty(Heard<H2P_PickItem>());
        Assert.Equal(12, Grid.Box(0, 0, Tiles.Height, Tiles.Width).Count(cell => cell.Type == TileTypeConst.TombStone));
    }

    [Fact]
    public void WhoIsShoweredWithPilesPicksThemUpUnslowed()
    {
        BecomeHost();
        var ann = Admit("ann");
        var his = new ReliableChannel(
            note => Post("ann", new C2H_ChannelNote(note)), dealing => Relay.Post(RelayType.Host, "ann", dealing));
        his.Hear(new(Taken: 0, Oldest: 0));
        his.Confirm();
        Frames(2);
        var apple = UnitManager.GetDropItemInfo(ItemIDConst.ITEM_ID_Apple, 1);
        for (int frame = 0; frame < 60 * 60; frame++)
        {
            // Four others throw thirty in a second, and he goes on with his own work.
            uint[] piles = [Units.CreateLocalItem(new(10, 500), apple), Units.CreateLocalItem(new(90, 500), apple)];
            Frames();
            foreach (uint pile in piles) his.Send(new MessageCodec().Write(new C2H_EntityDespawn([pile])).ToArray());
            his.Send(new MessageCodec().Write(new C2H_CloseInventory()).ToArray());
            his.Hear(new(his.Count, 0));
            Relay.Sent.Clear();
        }
        Assert.Equal(0, Room.HeldBack);
        Assert.InRange(UsedBy("ann"), 0, 0.5);
    }

    static double UsedBy(string uid) => Room.Accounts.Of(uid).Credit.ShareUsed;

    void Post<T>(string from, T message) where T : struct, ILayout<T> =>
        Relay.Post(RelayType.Host, from, new MessageCodec().Write(message));
}
