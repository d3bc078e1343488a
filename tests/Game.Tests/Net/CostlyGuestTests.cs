using Engine.Entities;
using Thornveil.Network;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>What a guest who means ill says is little and valid, but costs the others far more than any game does.</summary>
public class CostlyGuestTests : RoomFixture
{
    const int Stable = TileTypeConst.LargeDecoration * 10000 + TileStateConst.Stable;
    const int MostBulletRows = 1000;

    static readonly InfoBlob OneApple = UnitManager.GetDropItemInfo(ItemIDConst.ITEM_ID_Apple, 1);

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

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoLeavesAndJoinsAgainGoesOnWhereHeWas(bool callsHimselfAnew)
    {
        BecomeHost();
        for (int visit = 0; visit < 10; visit++)
        {
            string name = callsHimselfAnew ? $"ann {visit}" : "ann";
            var place = Admit(name).SpawnPlace;
            for (int n = 0; n < 400; n++)
                Post(name, new C2H_EntitySpawn(0, UnitType.ITEM, 0, place, 0, Velocity: 1, 0, CreateType.None, OneApple));
            Frames(5);
            Relay.Announce("room.user.left", name);
            Frames(2);
        }
        Assert.InRange(Heard<H2R_EntitySpawn>().Count(born => born.Unit.UnitType == UnitType.ITEM), 300, 1000);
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

    /// <summary>Each pair that touches is work in every frame, and of 150 bullets there are 11,000.</summary>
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
            [.. Enumerable.Repeat(new BulletRow(Admit(name).UnitId + 7, default, default), MostBulletRows)]))).ToArray();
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
