using Engine.Entities;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Input;
using Thornveil.Network;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>
/// No limit slows an honest player. A guest whose mana never ends casts all that flies into a crowd; then a host hears five
/// like him, who share an address.
/// </summary>
public class HeaviestFightTests : RoomFixture
{
    const uint FirstFoe = 5000;
    const int Foes = 40, FightSeconds = 12, FramesACast = 24;
    const short Skeleton = 7;

    /// <summary>What a message costs a relay besides its bytes.</summary>
    const int OverheadBytes = 64;

    /// <summary>Each at its highest level: ice, stars, spikes, fire, wind, rock and the dragon's breath.</summary>
    static readonly int[] Spells = [60000008, 60000020, 60000033, 60000002, 60000023, 60000030, 60000011];

    readonly MessageCodec codec = new();

    [Fact]
    public void FiveGuestsInTheHeaviestFightAreNeverSlowed()
    {
        var (mageId, said, bytes) = Fight();
        Assert.InRange(5 * bytes / FightSeconds, Wire.GuestBytesPerSecond / 4, Wire.GuestBytesPerSecond);

        BecomeHost();
        Guest[] guests = [.. new[] { "ann", "bob", "cat", "dan", "eve" }.Select(Admit)];
        for (uint foe = 0; foe < Foes; foe++)
            Units.CreateLocalCreatureWithExplicitUnitId(
                FirstFoe + foe, PlaceOf(foe, guests[0].SpawnPlace), CreatureBlob.Write(hp: 1e6f), Skeleton);
        foreach (var frame in said)
        {
            foreach (var guest in guests)
                foreach (byte[] payload in frame) Relay.Post(RelayType.Host, guest.Uid, InNameOf(guest.UnitId, payload, mageId));
            Frames();

            // So little at any time that no length of the fight could use it up.
            Assert.All(guests, guest => Assert.InRange(guest.Credit.ShareUsed, 0, 0.1));
        }
        Assert.NotEmpty(Heard<H2R_HurtResult>());
    }

    /// <summary>He digs as quickly as anybody can.</summary>
    [Fact]
    public void WhatAGuestDoesWhileTheHostStandsStillIsMadeUpForAtOnce()
    {
        const int PauseSeconds = 50, PilesASecond = 25;
        BecomeHost();
        var ann = Admit("ann");
        for (int n = 0; n < PauseSeconds * PilesASecond; n++)
            Relay.Post(RelayType.Host, ann.Uid, Write(new C2H_EntitySpawn(
                0, UnitType.ITEM, 0, ann.SpawnPlace, 0, Velocity: 1, 0, CreateType.None,
                UnitManager.GetDropItemInfo(ItemIDConst.ITEM_ID_Apple, 1))));
        App.Step(PauseSeconds);
        Seconds(1);
        Assert.NotEmpty(Heard<H2R_EntitySpawn>());
        Assert.Equal(0, Room.HeldBack);
    }

    static Vector2 PlaceOf(uint foe, Vector2 mage) => mage + new Vector2(3 + foe * 0.1f, 0.5f);

    /// <summary>Returns what the mage has said in each frame, and the bytes that a relay counts for it.</summary>
    (uint MageId, List<byte[][]> Said, int Bytes) Fight()
    {
        BecomeGuest();
        ConfirmDealings(0);
        foreach (int spell in Spells) Bag.PickItem(spell, InventoryReceive.ResolveRewardItemCount(spell, 1));
        var place = Entities.Get<Position>(Player).XY;
        for (uint foe = 0; foe < Foes; foe++)
            Say(HostUid, new H2R_EntitySpawn(new(
                FirstFoe + foe, UnitType.CREATURE, Skeleton, PlaceOf(foe, place), 0, 0, 0, CreateType.None, default)));
        InputFeed.MoveMouse(Camera.Main!.WorldToScreen(place + new Vector2(8, 1)));

        List<byte[][]> said = [];
        int bytes = 0;
        for (int frame = 0; frame < 60 * FightSeconds; frame++)
        {
            ref var life = ref Entities.Get<PlayerInfomationComponent>(Player);
            life.mp = life.mpMax;
            int spell = Spells[frame / FramesACast % Spells.Length];
            if (frame % FramesACast == 0) Bag.ActivateInventoryItem(Bag.FindSlot(item => item.ItemId == spell));
            if (frame % FramesACast == 1) GameAction.Use.Press();
            if (frame % FramesACast == FramesACast - 1) GameAction.Use.Release();
            Relay.Sent.Clear();
            Frames();
            said.Add([.. Sent.Select(sent => sent.Payload.ToArray())]);
            bytes += Relay.Sent.Sum(sent => sent.Length + OverheadBytes);
        }
        return (Entities.Get<UnitIDComponent>(Player).id, said, bytes);
    }

    /// <summary>Another's units have other numbers.</summary>
    byte[] InNameOf(uint guestId, byte[] payload, uint mageId)
    {
        if (codec.TryRead(payload, out C2H_PlayerState told))
            return Write(new C2H_PlayerState(told.State with { UnitId = guestId }));
        if (codec.TryRead(payload, out C2H_EffectSpawn cast)) return Write(cast with { CreatorUnitId = guestId });
        if (codec.TryRead(payload, out C2H_BulletSpawn shot))
            return Write(shot with { BulletUnitId = His(shot.BulletUnitId), CreatorUnitId = guestId });
        if (codec.TryRead(payload, out C2H_BulletUpdate flight))
            return Write(new C2H_BulletUpdate([.. flight.Rows.Select(row => row with { BulletUnitId = His(row.BulletUnitId) })]));
        if (codec.TryRead(payload, out C2H_BulletDespawn gone)) return Write(new C2H_BulletDespawn(His(gone.BulletUnitId)));
        if (codec.TryRead(payload, out C2H_HurtData hit)) return Write(hit with { AttackerUnitId = His(hit.AttackerUnitId) });
        return payload;

        uint His(uint id) => id - mageId + guestId;
    }

    byte[] Write<T>(T message) where T : struct, ILayout<T> => codec.Write(message).ToArray();
}
