using Engine.Entities;
using Thornveil.Network;
using ThornveilCreatureComponent;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>
/// Every message, cut at every length and mutated, 100,000 times in all. A fault in a handler or in any system that meets
/// what it has stored ends the test.
/// </summary>
public class HostileMemberTests : RoomFixture
{
    const int Mutations = 25_000, PayloadsAFrame = 100;

    XorShift32 random = new(26);

    [Fact]
    public void TheHostOutlastsHisGuestAndIgnoresAStranger()
    {
        BecomeHost();
        var ann = Admit("ann");
        var bob = Admit("bob");
        var samples = Samples(ann.UnitId);

        // Whoever introduces himself is no stranger any more.
        StandStill();
        string before = Everything();
        Bombard("stranger", samples.Where(sample => sample.Message != typeof(C2H_PlayerInfo)));
        Assert.Equal(before, Everything());

        NetGameBootstrap.SetRoomSimulationPaused(false);
        Bombard("ann", samples.Where(sample => SampleMessages.MarkOf(sample.Message).IsForHost && !IsNote(sample)));
        Bombard("ann", samples.Where(sample => IsNote(sample) || IsDealing(sample)), mutations: 3000);
        Assert.Equal((10001u, 2), (ann.UnitId, Room.Guests.Count));
        Assert.Equal(bob.SpawnPlace, Entities.Get<RemoteNetTransformSync>(bob.Player).TargetPos);
        Assert.Equal(3, Entities.Store<PlayerUnitComponent>().Count);
        Assert.False(Player.IsNone || NetPvpSettings.AllowPvp);
    }

    [Fact]
    public void AGuestOutlastsHisHostAndObeysNobodyElse()
    {
        BecomeGuest();
        var samples = Samples(unitId: 1);
        StandStill();
        string before = Everything();
        Bombard("bob", samples);
        Assert.Equal(before, Everything());
        Assert.Null(ScriptedRelay.Session.Trouble.Current);

        // These would only end the game that the others are meant to hit.
        Type[] endings =
            [typeof(H2R_HostTerminating), typeof(H2R_HostSaving), typeof(WorldInitSeg_WorldBasic), typeof(H2P_ClientID)];
        var playable = samples.Where(sample => !endings.Contains(sample.Message)).ToList();
        NetGameBootstrap.SetRoomSimulationPaused(false);
        Bombard(HostUid, playable.Where(sample => !SampleMessages.MarkOf(sample.Message).IsForHost && !IsNote(sample)));
        Bombard(HostUid, playable.Where(sample => IsNote(sample) || IsDealing(sample)), mutations: 3000);
        Assert.False(Player.IsNone);

        Say(HostUid, new WorldInitSeg_WorldBasic(0, 0, Size.Height, Size.Width, 0, false));
        Bombard(HostUid, playable.Where(sample => sample.Payload is [102, not 6, ..]), mutations: 3000);
    }

    /// <summary>These come last: after the first, no dealing without its own note reaches a handler.</summary>
    static bool IsNote((Type Message, byte[] Payload) sample) =>
        sample.Message == typeof(C2H_ChannelNote) || sample.Message == typeof(H2P_ChannelNote);

    static bool IsDealing((Type Message, byte[] Payload) sample) => SampleMessages.MarkOf(sample.Message).IsDealing;

    List<(Type Message, byte[] Payload)> Samples(uint unitId)
    {
        uint creature = Units.Units.FirstOrDefault(unit => Entities.Has<CreatureUnitComponent>(unit.Value)).Key;
        var place = Entities.Get<Position>(Player).XY + new Vector2(3, 0);
        if (creature == 0) creature = Units.CreateLocalCreature(place, default, kind: 0);
        Frames(3);
        var samples = new SampleMessages(place, unitId, creature);
        return [.. Catalogue.All.Select(message => (message, samples.Of(message)))];
    }

    void Bombard(string sender, IEnumerable<(Type Message, byte[] Payload)> samples, int mutations = Mutations)
    {
        var whole = samples.ToArray();
        var cut = whole.SelectMany(sample =>
            Enumerable.Range(1, sample.Payload.Length).Select(length => sample.Payload[..length]));
        var mutated = Enumerable.Range(0, mutations).Select(n => Mutate(whole[n % whole.Length]));
        foreach (var batch in cut.Concat(mutated).Chunk(PayloadsAFrame))
        {
            foreach (byte[] payload in batch) Relay.Post(RelayType.Peer, sender, payload);
            Frames();
            Relay.Sent.Clear();

            // Or most of it would not be heard.
            foreach (var guest in Room.Guests.Values) guest.Credit.Renew();
        }
        Frames(10);
    }

    byte[] Mutate((Type Message, byte[] Payload) sample)
    {
        int head = SampleMessages.MarkOf(sample.Message).Head.Length;
        bool grows = random.NextInt(8) == 0 || sample.Payload.Length == head;
        byte[] payload = grows ? [.. sample.Payload, 0] : [.. sample.Payload];
        for (int wounds = 1 + random.NextInt(3); wounds > 0; wounds--)
        {
            ref byte part = ref payload[head + random.NextInt(payload.Length - head)];
            part = (byte)(random.NextInt(4) switch { 0 => part + 1, 1 => part - 1, 2 => 255, _ => random.NextInt(256) });
        }
        return payload;
    }

    /// <summary>Including what has only been asked for: the world stands still.</summary>
    string Everything() => string.Join('\n',
    [
        .. Grid.Box(0, 0, Grid.Height, Grid.Width).Chunk(Grid.Width).Select(HashOf),
        .. Units.Units.Select(unit => (unit.Key, Entities.Get<Position>(unit.Value).XY,
            Entities.Has<UnitDestroyComponent>(unit.Value), Entities.GetOrDefault<PlayerInfomationComponent>(unit.Value))),
        .. Bag.Items.Select(item => (item.ItemId, item.ItemCount)),
        (object)(Units.Unborn.Count(), NetPvpSettings.AllowPvp, ConsoleCtrl.Instance.Content, Room.Manager.LocalUnitId),
    ]);

    static int HashOf(Cell[] row) => row.Aggregate(0, (hash, cell) =>
        HashCode.Combine(hash, cell.Effective, cell.WallId, cell.Water, cell.Lava, cell.OwnExtraData));
}
