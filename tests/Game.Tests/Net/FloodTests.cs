using Engine.Entities;
using Thornveil.Network;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>A malicious member sends what is valid, and far more of it than any honest game.</summary>
public class FloodTests : RoomFixture
{
    const uint MaxRowsInAMessage = (uint)short.MaxValue;
    const long MaxBytesOfMemory = 100_000_000;

    /// <summary>16 kB that unpack to 4 MB.</summary>
    static readonly byte[] Bomb = new RelayPayloadTransport().WrapForSend(new byte[4 << 20]).ToArray();

    IEnumerable<string?> PutOut =>
        Relay.Requests.Where(sent => (string?)sent["cmd"] == "room.kick").Select(sent => (string?)sent["target_uid"]);

    IEnumerable<string> Said =>
        Heard<H2R_Chat>().Where(line => line.ChatType == RoomChat.ChatTypeNormal).Select(line => line.Content);

    [Fact]
    public void AGuestWhoseMessagesAreFarTooLongIsPutOutBeforeTheyAreUnpacked()
    {
        BecomeHost();
        Admit("ann");
        var bob = Admit("bob");
        Assert.InRange(MemoryOfAFrameWith(1000, from: "ann"), 0, MaxBytesOfMemory);
        Assert.Equal(["ann"], PutOut);

        Say("ann", new C2H_Chat(RoomChat.ChatTypeNormal, "still here"));
        Say("bob", new C2H_Chat(RoomChat.ChatTypeNormal, "hello"));
        Assert.Equal(["hello"], Said);

        // The order may be lost with the line.
        Relay.DropAndAuthenticate("""{"uid":"me","room_id":"r1","is_host":true}""");
        Assert.Equal(["ann", "ann"], PutOut);
        Relay.Announce("room.user.left", "ann");
        Frames(2);
        Assert.Equal([bob], Room.Guests.Values);
    }

    /// <summary>His hundred bytes cost the host a megabyte, and the line that all the others need.</summary>
    [Fact]
    public void WhoAsksForTheWorldOverAndOverGetsItNowAndThen()
    {
        BecomeHost();
        for (int second = 0; second < 60; second++)
        {
            Say("ann", Introduction("ann"));
            Seconds(1);
        }
        Assert.InRange(Heard<WorldInitSeg_Done>().Count, 5, 30);
    }

    [Fact]
    public void AGuestLeavesAHostWhoFloodsHimAndNeverMindsAnotherGuest()
    {
        BecomeGuest();
        Assert.InRange(MemoryOfAFrameWith(1000, from: "bob"), 0, MaxBytesOfMemory);
        Assert.Equal(SessionState.InRoom, ScriptedRelay.Session.State);

        MemoryOfAFrameWith(1, HostUid);
        Assert.Equal((SessionState.Idle, "房主发来的数据过多，已离开房间"), (ScriptedRelay.Session.State, LastTip));
        Assert.False(WorldCtrl.Instance.IsWorldReady);
    }

    /// <summary>Each message is no longer than honest ones, but a frame takes a tenth of a second for so many cells.</summary>
    [Fact]
    public void AGuestLeavesAHostWhoChangesAllCellsAgainAndAgain()
    {
        BecomeGuest();
        var rows = Enumerable.Range(0, short.MaxValue).Select(_ => new WallRow(I: 9, J: 9, Type: 0, State: 0)).ToArray();
        byte[] list = new MessageCodec().Write(new H2R_WallChanged(rows)).ToArray();
        for (int n = 0; n < 100; n++) Relay.Post(RelayType.Room, HostUid, list);
        Frames(100);
        Assert.Equal(SessionState.Idle, ScriptedRelay.Session.State);
    }

    [Fact]
    public void AFloodOfShortMessagesIsSpreadOverFramesUntilItsSenderIsOut()
    {
        BecomeHost();
        Admit("ann");
        Admit("bob");
        Post(40_000, new C2H_Chat(RoomChat.ChatTypeNormal, ""), "ann");
        Post(1, new C2H_Chat(RoomChat.ChatTypeNormal, "at last"), "bob");
        Frames(2);
        Assert.Empty(PutOut);
        Assert.Empty(Said);

        Frames(90);
        Assert.Equal(["ann"], PutOut);
        Assert.Equal(["at last"], Said);
    }

    /// <summary>Two minutes of a quick player's messages, as they pile up while the host's computer sleeps.</summary>
    [Fact]
    public void WhatPilesUpHonestlyIsAllHeard()
    {
        BecomeHost();
        var ann = Admit("ann");
        for (int tick = 0; tick <= 120 * 60; tick++)
            Relay.Post(RelayType.Host, "ann", new MessageCodec().Write(
                new C2H_PlayerState(new(ann.UnitId, new(10 + tick * 0.01f, 400), default, 0, 0))));
        Frames(30);
        Assert.Empty(PutOut);
        Assert.Equal(new(82, 400), Entities.Get<RemoteNetTransformSync>(ann.Player).TargetPos);
    }

    [Fact]
    public void OfACrowdThatNoTickCanHoldTheNearestAreTold()
    {
        BecomeHost();
        var ann = Admit("ann");
        StandStill();
        var place = Entities.Get<Position>(ann.Player).XY;
        for (uint n = 0; n <= MaxRowsInAMessage; n++)
        {
            var unit = Entities.Create(new UnitIDComponent { id = 1_000_000 + n });
            Entities.Add(unit, new Position(new(place.X + 30 - n * 0.0009f, place.Y, 0)));
            Entities.Add<UnitInitedComponent>(unit);
        }
        Relay.Sent.Clear();
        Frames(4);

        var rows = Heard<H2R_EntityUpdate>()[^1].Rows.Select(row => row.UnitId).ToHashSet();
        foreach (uint near in new[] { 1u, ann.UnitId, 1_000_000 + MaxRowsInAMessage }) Assert.Contains(near, rows);
        Assert.DoesNotContain(1_000_000u, rows);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AGuestMakesUnitsNoFasterThanAHandCan(bool leavesAtOnce)
    {
        BecomeHost();
        var ann = Admit("ann");
        var place = Entities.Get<Position>(ann.Player).XY;
        var apple = UnitManager.GetDropItemInfo(ItemIDConst.ITEM_ID_Apple, 1);
        Post(1000, new C2H_EntitySpawn(0, UnitType.ITEM, 0, place, 0, Velocity: 1, 0, CreateType.None, apple), "ann");
        if (leavesAtOnce) Relay.Announce("room.user.left", "ann");
        Frames(10);
        Assert.InRange(Thrown(), 40, 320);

        // He may have thrown them honestly, and none is lost.
        Seconds(30);
        Assert.Equal((1000, leavesAtOnce ? 0 : 1), (Thrown(), Room.Guests.Count));

        // A pile that has grown is announced again.
        int Thrown() => Heard<H2R_EntitySpawn>().Where(born => born.Unit.UnitType == UnitType.ITEM)
            .DistinctBy(born => born.Unit.UnitId).Count();
    }

    /// <summary>Everybody reads of each death, so they are heard slowly.</summary>
    [Fact]
    public void WhoFloodsAndLeavesIsSoonForgotten()
    {
        const int Visits = 12, Deaths = 1500;
        BecomeHost();
        for (int visit = 0; visit < Visits; visit++)
        {
            string name = $"ann {visit}";
            var ann = Admit(name);
            for (int death = 0; death < Deaths; death++)
            {
                Post(1, new C2H_PlayerDeath(ann.UnitId, ann.SpawnPlace, 0, 0, 0, -1, -1, []), name);
                Post(1, new C2H_PlayerRevive(ann.UnitId, ann.SpawnPlace, Hp: 60, Mp: 10), name);
                Post(1, new C2H_PlayerState(new(ann.UnitId, ann.SpawnPlace, default, 0, 0) { Hp = 60 }), name);
            }
            Frames(24);
            Relay.Announce("room.user.left", name);
        }
        Seconds(45);
        Assert.Equal((0, 0), (Room.HeldBack, Room.Guests.Count));
    }

    long MemoryOfAFrameWith(int bombs, string from)
    {
        for (int n = 0; n < bombs; n++) Relay.Post(RelayType.Room, from, Bomb);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Frames();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }

    void Post<T>(int times, T message, string from) where T : struct, ILayout<T>
    {
        byte[] payload = new MessageCodec().Write(message).ToArray();
        for (int n = 0; n < times; n++) Relay.Post(RelayType.Host, from, payload);
    }
}
