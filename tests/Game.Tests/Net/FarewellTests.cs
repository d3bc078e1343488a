using Engine.Entities;
using Thornveil.Network;
using ThornveilPlayerComponent;
using ThornveilPlayerSystem;
using ThornveilUnitComponent;
using static Thornveil.Tests.Ids;

namespace Thornveil.Tests;

/// <summary>What remains open between two games when a room ends for one of them.</summary>
public class FarewellTests : RoomFixture
{
    static ReliableChannel WithHost => Room.Subject<Dealings>().WithHost;

    /// <summary>The host has confirmed all that was dealt so far, and is silent from here on.</summary>
    void BecomeGuestOfASilentHost()
    {
        BecomeGuest();
        for (int slot = 0; slot < ItemProxy.CAPACITY; slot++) Bag.RemoveItem(slot);
        ConfirmDealings(WithHost.Count);
    }

    [Fact]
    public void AFullBagTakesItsOwnThingsBackFirst()
    {
        BecomeGuestOfASilentHost();
        int[] kinds = [.. ConfigManager.Instance.ItemDataMap.Values
            .Where(item => item is { CanStack: true, StackMax: > 20, IsMagic: false }).Select(item => item.Id).Take(ItemProxy.CAPACITY + 5)];
        int[] own = kinds[..ItemProxy.CAPACITY], others = kinds[ItemProxy.CAPACITY..];
        foreach (int kind in own) Bag.PickItem(kind, 10);
        Frames(2);

        for (int slot = 0; slot < 8; slot++) Bag.ThrowItem(slot);
        foreach (int kind in others) Bag.PickItem(kind, 10);
        Bag.PickItem(own[20], 3);
        Frames(2);

        Assert.True(Saves.SaveGame(isLast: true));
        Assert.Equal(own, Bag.Items.Select(item => item.ItemId));
        Assert.Equal(13, Bag.GetItemCount(own[20]));

        // What was another's may now exist nowhere else. It is laid before her in the next world, and only once.
        Reenter();
        Frames(2);
        Assert.Equal(others, PilesThere());
        Save();
        Reenter();
        Frames(2);
        Assert.Equal(others, PilesThere());

        IEnumerable<int> PilesThere() => Entities.Query().All<ItemUnitComponent>().ToList()
            .Select(pile => Entities.Get<ItemUnitComponent>(pile)).Where(pile => pile.count == 10).Select(pile => pile.itemId).Order();
    }

    /// <summary>In this room it would be at stake once more.</summary>
    [Fact]
    public void WhatHerBagCouldNotHoldWaitsUntilSheIsAtHome()
    {
        BecomeGuestOfASilentHost();
        for (int slot = 0; slot < ItemProxy.CAPACITY; slot++) Bag.PickItem(Sword, 10);
        Bag.Luggage.Add(new(Apple, 3));
        Frames(2);

        Assert.True(Saves.SaveGame(isLast: true));
        Reenter();
        Frames(2);
        var pile = Assert.Single(Entities.Query().All<ItemUnitComponent>().ToList());
        Assert.Equal(new(Apple, 3), Entities.Get<ItemUnitComponent>(pile));
    }

    /// <summary>The host may have heard of it, or not: one of the two lies in his chest.</summary>
    [Theory]
    [InlineData(20, 90), InlineData(90, 20)]
    public void OfTwoSwordsThatHaveChangedPlacesSheHasBoth(int own, int other)
    {
        BecomeGuestOfASilentHost();
        Bag.PickItem(Sword, own);
        Frames(2);
        Bag.ThrowItem(0);
        Bag.PickItem(Sword, other);
        Frames(2);

        Assert.True(Saves.SaveGame(isLast: true));
        Reenter();
        Assert.Equal([own, other], Bag.Items.Where(item => item.ItemId == Sword).Select(item => item.ItemCount));
    }

    [Fact]
    public void WhatSheHasClaimedInVainTakesNoSpaceFromHerOwnThings()
    {
        BecomeGuestOfASilentHost();
        for (int slot = 2; slot < ItemProxy.CAPACITY; slot++) Bag.PickItem(Sword, 10);
        Frames(2);
        for (int slot = 0; slot < 2; slot++) Bag.ThrowItem(slot);
        Bag.PickItem(Apple, 3);
        foreach (uint id in (uint[])[5001, 5002, 5003])
            Say(HostUid, new H2R_EntitySpawn(new(
                id, UnitType.ITEM, 0, Units.LocalPlayerPosition, 0, Velocity: 0, 0, default, ItemBlob.Write(new(Sword, 10)))));
        Seconds(1);
        Assert.Equal(3, Heard<C2H_EntityDespawn>().Count);

        Assert.True(Saves.SaveGame(isLast: true));
        Assert.Equal(3, Bag.GetItemCount(Apple));
    }

    [Fact]
    public void ASwordThatSheHasUsedMeanwhileIsStillTheSame()
    {
        BecomeGuestOfASilentHost();
        World.GetSystem<PlayerDataSystem>().SetEquipment(ItemProxy.CreateItem(Sword, 90));
        Bag.PickItem(Sword, 60);
        Bag.PickItem(Apple, 5);
        Frames(2);
        Bag.ThrowItem(Bag.FindSlot(item => item.ItemId == Apple));
        for (int blow = 0; blow < 3; blow++)
        {
            Entities.Create(new UseWeaponEquipmentCpt());
            Frames(2);
        }
        Assert.Equal(87, World.GetSystem<PlayerDataSystem>().PlayerModel!.Weapon!.ItemCount);

        Assert.True(Saves.SaveGame(isLast: true));
        Reenter();
        Assert.Equal((5, 60), (Bag.GetItemCount(Apple), Bag.GetItemCount(Sword)));
    }

    [Fact]
    public void ALeavingThatIsCalledOffGivesNothingTwice()
    {
        BecomeGuestOfASilentHost();
        Bag.PickItem(Apple, 5);
        Bag.PickItem(Sword, 70);
        Frames(2);
        Bag.ThrowItem(0);
        Frames(2);
        Assert.Equal(0, Bag.GetItemCount(Apple));

        for (int time = 0; time < 2; time++) Assert.True(Saves.SaveGame(isLast: true));
        NetGameBootstrap.CallOffLeaving();
        Relay.Sent.Clear();
        WithHost.Resend();
        Assert.Equal((5, 70), (Bag.GetItemCount(Apple), Bag.GetItemCount(Sword)));
        Assert.Equal(1, Relay.Aborts);
        Assert.Empty(Heard<C2H_EntitySpawn>());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhatAGuestWasGivenAndHasNotConfirmedWaitsWhereHeStood(bool hostLeavesFirst)
    {
        BecomeHost();
        var ann = Admit("ann");
        ChannelOf("ann");
        var place = ann.SpawnPlace + new Vector2(-20, 10);
        Say("ann", new C2H_PlayerState(new(ann.UnitId, place, default, 0, 0) { Hp = 60 }));
        Seconds(1);
        Room.SendTo(ann, new H2P_PickItem([new(Apple, 3)]));
        Room.SendTo(ann, new H2P_PlaceRejectedRefund(Brick));
        Room.Subject<PileClaims>().Hand(ann, pileId: 5, new(BlankScroll, 2, boundMagicId: Fireball));

        if (!hostLeavesFirst) Relay.Announce(ControlEventName.UserLeft, "ann");
        for (int time = 0; time < 2; time++)
        {
            Assert.True(Saves.SaveGame(isLast: true));
            FramesUntil(() => !Saves.IsSaving);
        }
        Reenter();
        Frames(10);
        var piles = Entities.Query().All<ItemUnitComponent>().ToList();
        Assert.Equal(
            [(Brick, 1, 0), (BlankScroll, 2, Fireball), (Apple, 3, 0)],
            piles.Select(pile => Entities.Get<ItemUnitComponent>(pile)).Select(pile => (pile.itemId, pile.count, pile.boundMagicId)).Order());
        Assert.All(piles, pile => Assert.Equal(place.X, Entities.Get<Position>(pile).XY.X, tolerance: 2));
    }

    /// <summary>Her words are slowed, so the host hears only after she has gone that she has touched the pile.</summary>
    [Fact]
    public void WhatASlowedGuestIsGrantedAfterSheHasLeftIsNotLost()
    {
        BecomeHost();
        var ann = Admit("ann");
        var hers = ChannelOf("ann");
        var place = ann.SpawnPlace + new Vector2(-20, 10);
        Say("ann", new C2H_PlayerState(new(ann.UnitId, place, default, 0, 0) { Hp = 60 }));
        uint pile = Units.CreateLocalItem(place, ItemBlob.Write(new(Apple, 3)));
        Seconds(1);

        Room.Accounts.Of("ann").Credit.CountBirths(400);
        hers.Send(new MessageCodec().Write(new C2H_EntityDespawn([pile])).ToArray());
        Assert.NotEqual(0, Room.HeldBack);
        Relay.Announce(ControlEventName.UserLeft, "ann");
        FramesUntil(() => Room.Guests.Count == 0);
        Frames(5);
        Assert.Single(Heard<H2P_EntityMessage>());
        Assert.Equal(3, Units.Units.Values.Select(Entities.GetOrDefault<ItemUnitComponent>).Sum(there => there.count));
    }
}
