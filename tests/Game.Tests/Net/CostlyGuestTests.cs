using Engine.Entities;
using Engine.Time;
using Thornveil.Network;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>What a malicious guest says is little and valid, but costs the others far more than any honest game.</summary>
public class CostlyGuestTests : RoomFixture
{
    const int Stable = TileTypeConst.LargeDecoration * 10000 + TileStateConst.Stable;
    const int MaxBulletRows = 1000;
    const short Skeleton = 7;

    static readonly InfoBlob OneApple = UnitManager.GetDropItemInfo(ItemIDConst.ITEM_ID_Apple, 1);

    /// <summary>A pile that has grown is announced again.</summary>
    int Thrown => Heard<H2R_EntitySpawn>().Where(born => born.Unit.UnitType == UnitType.ITEM)
        .DistinctBy(born => born.Unit.UnitId).Count();

    int Piles => Entities.Store<ItemUnitComponent>().Count;

    [Fact]
    public void DeathsInTheAirCoverNoWorldWithPiles()
    {
        BecomeHost();
        var ann = Admit("ann");
        var sky = ann.SpawnPlace + new Vector2(25, 60);
        var alive = new C2H_PlayerState(new(ann.UnitId, sky, default, 0, 0) { Hp = 60 });
        Post("ann", alive);
        Seconds(1);

        StackRow[] bag = [.. Enumerable.Repeat(new StackRow(ItemIDConst.ITEM_ID_Apple, 1), 40)];
        for (int death = 0; death < 100; death++)
        {
            Post("ann", new C2H_PlayerDeath(ann.UnitId, sky, 0, 0, 0, -1, -1, bag));
            Post("ann", alive);
        }
        Seconds(5);
        Assert.InRange(Piles, 2 * bag.Length, 5 * bag.Length);

        // Whoever dies this often keeps what he has.
        Assert.All(Heard<H2P_PickItem>(), kept => Assert.Equal(bag, kept.Rows));
        Assert.NotEmpty(Heard<H2P_PickItem>());
    }

    /// <summary>What a broken grave held stays, too, and is born frames later.</summary>
    [Fact]
    public void GravesThatHeBreaksCoverNoWorldWithPiles()
    {
        BecomeHost();
        var ann = Admit("ann");
        var place = ann.SpawnPlace;
        var alive = new C2H_PlayerState(new(ann.UnitId, place, default, 0, 0) { Hp = 60 });
        StackRow[] bag = [.. ConfigManager.Instance.ItemDataMap.Values.Where(item => item.CanStack).Take(25)
            .Select(item => new StackRow(item.Id, 1))];
        for (int second = 0; second < 60; second++)
        {
            Post("ann", new C2H_PlayerDeath(ann.UnitId, place, 0, 0, 0, -1, -1, bag));
            Post("ann", alive);
            Frames(10);
            foreach (var grave in Grid.Box(0, 0, Tiles.Height, Tiles.Width).Where(cell => cell.Type == TileTypeConst.TombStone))
                Post("ann", new C2H_TileChanged(false, (short)grave.I, (short)grave.J, TileTypeConst.TombStone, 0, 0, 0));
            Frames(50);
        }
        Assert.InRange(Piles, 2 * bag.Length, 12 * bag.Length);
    }

    [Fact]
    public void NobodyKeepsAnArmy()
    {
        BecomeHost();
        var ann = Admit("ann");
        var place = ann.SpawnPlace + new Vector2(5, 0);
        for (int second = 0; second < 60; second++)
        {
            for (int n = 0; n < 10; n++)
                Post("ann", new C2H_EntitySpawn(
                    0, UnitType.CREATURE, Skeleton, place, 0, 0, ann.UnitId + 7, CreateType.None, default));
            Seconds(1);
        }
        var army = Entities.Query().All<UnitOwnerComponent>().None<UnitDestroyComponent>().ToList();
        Assert.InRange(army.Count, 40, 60);

        // The others see the same.
        int born = Heard<H2R_EntitySpawn>().Count(spawn => spawn.Unit.CreatorUnitId == ann.UnitId);
        int gone = Heard<H2R_EntityDespawn>().SelectMany(despawn => despawn.UnitIds).Distinct().Count();
        Assert.InRange(born - gone, 40, 60);
        Assert.All(army, skeleton => Assert.Equal(ann.UnitId, Entities.Get<UnitOwnerComponent>(skeleton).ownerUnitId));
    }

    /// <summary>Statues, and piles that nobody threw, never vanish. Those that find no room go back into his bag.</summary>
    [Fact]
    public void WhatNeverVanishesCoversNoWorld()
    {
        const int Requests = 1000;
        BecomeHost();
        var ann = Admit("ann");
        var statue = UnitManager.GetCreatureStatueCreateInfo(loopAnima: 0, faceLeft: false);
        for (int n = 0; n < Requests; n++)
        {
            var place = ann.SpawnPlace + new Vector2(n % 20, 5 + n % 30);
            Post("ann", n % 2 == 0
                ? new C2H_EntitySpawn(0, UnitType.CREATURE, Skeleton, place, 0, 0, ann.UnitId, CreateType.None, statue)
                : new C2H_EntitySpawn(0, UnitType.ITEM, 0, place, 0, Velocity: 0, 0, CreateType.None, OneApple));
            Frames(3);
        }
        int left = Heard<H2R_EntitySpawn>().Count(born => born.Unit.UnitType != UnitType.PLAYER);
        Assert.InRange(left, 160, 250);
        Assert.Equal(Requests - left, Heard<H2P_EntityMessage>().Count);
    }

    /// <summary>What a guest has been given, and never confirmed, waits where he stood. But he may never confirm anything.</summary>
    [Fact]
    public void WhatHeWasRefusedCoversNoWorldWhenHeLeaves()
    {
        BecomeHost();
        var ann = Admit("ann");
        var his = ChannelOf("ann");
        var sword = UnitManager.GetDropItemInfo(Ids.Sword, 1);
        for (int n = 0; n < 500; n++)
        {
            var request = new C2H_EntitySpawn(0, UnitType.ITEM, 0, ann.SpawnPlace, 0, Velocity: 0, 0, CreateType.None, sword);
            his.Send(new MessageCodec().Write(request).ToArray());
        }
        Frames(10);
        Assert.InRange(Piles, 100, 250);

        Relay.Announce("room.user.left", "ann");
        Frames(10);
        Assert.InRange(Piles, 100, 250);
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 5)]
    public void WhoLeavesAndJoinsAgainCausesNoMoreThanAFullRoom(bool callsHimselfAnew, int accounts)
    {
        BecomeHost();
        double start = Clock.Real;
        for (int visit = 0; visit < 10; visit++)
        {
            string name = callsHimselfAnew ? $"ann {visit}" : "ann";
            var place = Admit(name).SpawnPlace;
            for (int n = 0; n < 1000; n++)
                Post(name, new C2H_EntitySpawn(0, UnitType.ITEM, 0, place, 0, Velocity: 1, 0, CreateType.None, OneApple));
            Frames(5);
            Relay.Announce("room.user.left", name);

            // He is back, and gone again, before all of that has been heard.
            Post(name, Introduction(name));
            Relay.Announce("room.user.left", name);
            FramesUntil(() => callsHimselfAnew || Room.HeldBack == 0, 60 * 60);
        }
        double most = accounts * (350 + 30 * (Clock.Real - start));
        Assert.InRange(Thrown, 300, most);
    }

    /// <summary>He does not even wait for the world. Whoever comes next, and may get his credit, is heard all the same.</summary>
    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 5)]
    public void WhoComesSpeaksAndLeavesAgainAndAgainSaysNoMoreThanAFullRoom(bool callsHimselfAnew, int speakers)
    {
        BecomeHost();
        double start = Clock.Real;
        for (int visit = 0; visit < 200; visit++)
        {
            string name = callsHimselfAnew ? $"ann {visit}" : "ann";
            Post(name, Introduction(name));
            for (int n = 0; n < 5; n++) Post(name, new C2H_Chat(RoomChat.ChatTypeNormal, "看我看我"));
            Relay.Announce("room.user.left", name);
            Frames(3);
        }
        Admit("bob");
        Post("bob", new C2H_Chat(RoomChat.ChatTypeNormal, "有人吗"));
        Seconds(5);
        var said = Heard<H2R_Chat>();
        Assert.InRange(said.Count, 15, speakers * 2 * (Clock.Real - start));
        Assert.Contains(said, line => line.Content == "有人吗");
    }

    /// <summary>Each asks for something that is refused, and has left before the host answers.</summary>
    [Fact]
    public void HoweverManyComeAndGoTheyShareTheCreditsOfAFullRoom()
    {
        BecomeHost();
        HashSet<Credit> credits = [];
        for (int visit = 0; visit < 9; visit++)
        {
            string name = $"ann {visit}";
            credits.Add(Admit(name).Credit);
            Post(name, new C2H_TileChanged(IsPlace: false, 9, 9, TileTypeConst.Chest, 0));
            Relay.Announce(ControlEventName.UserLeft, name);
            Frames(2);
        }
        Assert.InRange(credits.Count, 1, Wire.MaxPlayersInRoom - 1);
    }

    [Fact]
    public void RefusedWishesDoNotFillTheHostsLine()
    {
        BecomeHost();
        var ann = Admit("ann");
        var corner = Grid.At(ann.SpawnPlace + new Vector2(5, 20));
        foreach (var cell in Footprint.For(corner, Stable).Cells)
        {
            cell.Write(TileTypeConst.Chest, 0);
            Tiles.SetTileExtraData(cell.I, cell.J, [.. Enumerable.Range(1, 250).Select(n => (byte)(n * 37))]);
        }
        Frames(5);
        Relay.Sent.Clear();
        for (int frame = 0; frame < 60 * 20; frame++)
        {
            for (int n = 0; n < 12; n++)
                Post("ann", new C2H_TileChanged(true, (short)corner.I, (short)corner.J, 0, 0, Stable, 1));
            Frames();
        }
        Assert.InRange(Relay.Sent.Sum(frame => (long)frame.Length), 100_000, 20 * 200_000);
    }

    /// <summary>Each pair that touches is work in every frame, and 150 bullets make 11,000 pairs.</summary>
    [Fact]
    public void ASwarmInOnePlaceDoesNotTouchItself()
    {
        BecomeHost();
        var ann = Admit("ann");
        var sky = ann.SpawnPlace + new Vector2(0, 30);
        for (uint n = 1; n <= 500; n++)
            Post("ann", new C2H_BulletSpawn(ann.UnitId + n, 0, sky, 0, Velocity: 1, ann.UnitId, default));
        Frames(10);
        var swarm = Entities.Query().All<BulletUnitComponent, UnitTriggerEventBufferData>().ToList();
        Assert.InRange(swarm.Count, 50, 200);
        Assert.All(swarm, bullet => Assert.Empty(Entities.GetList<UnitTriggerEventBufferData>(bullet)));
    }

    /// <summary>A table that somebody has open works in every frame, and every frame he and the others are told of it.</summary>
    [Fact]
    public void WhoOpensAHundredTablesHasTheLastOneAtWork()
    {
        BecomeHost();
        var corner = Grid.At(Admit("ann").SpawnPlace + new Vector2(5, 20));
        var work = new TileEnchantmentExtraData { slots = [new(Ids.Sword, 30), new(Ids.Sword, 40), default] };
        foreach (var cell in Grid.Box(corner.I, corner.J, 10, 10))
        {
            cell.Write(TileTypeConst.EnchantmentTable, 0);
            Tiles.SetTileExtraData(cell.I, cell.J, work.InCode());
        }
        Frames(5);
        foreach (var cell in Grid.Box(corner.I, corner.J, 10, 10))
            Post("ann", new C2H_OpenContainerReq((short)cell.I, (short)cell.J));
        Frames(2);
        Relay.Sent.Clear();
        Frames(60);
        Assert.InRange(Heard<H2P_ContainerUI>().Count, 50, 60);
    }

    /// <summary>What they say is short on the line, and long once it is unpacked.</summary>
    [Fact]
    public void TwoWhoFloodDriveNoOtherGuestOut()
    {
        BecomeHost();
        string[] villains = ["ann", "bob"];
        var volleys = villains.Select(name => (name, Volley: new C2H_BulletUpdate(
            [.. Enumerable.Repeat(new BulletRow(Admit(name).UnitId + 7, default, default), MaxBulletRows)]))).ToArray();
        List<byte[][]> said = [];
        int kicks = 0;
        for (int frame = 0; frame < 60 * 60; frame++)
        {
            Relay.Sent.Clear();
            foreach (var (name, volley) in volleys)
                for (int n = 0; n < 6; n++) Post(name, volley);
            Frames();
            said.Add([.. Sent.Where(sent => sent.Scope == RelayType.Room).Select(sent => sent.Payload.ToArray())]);
            kicks += Relay.Requests.Count(request => (string?)request["cmd"] == ControlCommand.Kick);
        }
        Assert.Equal(villains.Length, kicks);

        BecomeGuest();
        foreach (byte[][] payloads in said)
        {
            foreach (byte[] payload in payloads)
                Relay.Post(RelayType.Room, HostUid, new RelayPayloadTransport().WrapForSend(payload));
            Frames();
        }
        Assert.Equal(SessionState.InRoom, ScriptedRelay.Session.State);
    }

    void Post<T>(string from, T message) where T : struct, ILayout<T> =>
        Relay.Post(RelayType.Host, from, new RelayPayloadTransport().WrapForSend(new MessageCodec().Write(message)));
}
