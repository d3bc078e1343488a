using Thornveil.Network;

namespace Thornveil.Tests;

/// <summary>One game in a room of a small world; the test speaks for all the other members.</summary>
public class RoomFixture() : WorldFixture(height: 512, width: 100)
{
    public const string HostUid = "boss";

    readonly MessageCodec codec = new();

    public ScriptedRelay Relay { get; private set; } = null!;

    public static RoomGame Room => NetGameBootstrap.Room!;

    /// <summary>What the game has sent since <c>Relay.Sent</c> was last cleared.</summary>
    public IEnumerable<RelayEventPacket> Sent => Relay.Sent.Where(frame => frame[2] == (byte)MsgType.RelayRequest).Select(Open);

    public static C2H_PlayerInfo Introduction(string name, uint unitId = 0) =>
        new(unitId, RoleId: 77, name, Hp: 60, Mp: 10, 0, 0, Hairstyle: 1, 0, 0, 0, 0, 0, 0);

    public void BecomeHost()
    {
        Save();
        GoOnline();
        MultiplayerWorldEnterHelper.Host(new() { HostMapName = WorldName, RoomName = "a", MaxCount = 6 });
        UntilPlaying();
        Relay.Accept(ControlCommand.Create, """{"room_id":"r1"}""");
    }

    /// <summary>Up to where he waits for the world. The list of rooms has named the wrong size.</summary>
    public void BeginAsGuest()
    {
        GoOnline();
        MultiplayerWorldEnterHelper.Join("r1", "", _ => { });
        Relay.Accept(ControlCommand.Join, ScriptedRelay.RoomJson);
        FramesUntil(() => NetGameBootstrap.Room is not null);
    }

    /// <summary>Hosts the world, and starts again as its guest. Returns what he was sent, to replay as after a drop.</summary>
    public List<byte[]> BecomeGuest()
    {
        BecomeHost();
        Admit("ann");
        var copy = SentTo("ann");
        BeginAsGuest();
        Replay(copy);
        UntilPlaying();
        return copy;
    }

    /// <summary>On the host: a guest joins, gets the world, confirms it and sees it.</summary>
    public Guest Admit(string uid)
    {
        Say(uid, Introduction(uid));
        var guest = Confirm(uid);
        Say(uid, new C2H_PlayerState(new(guest.UnitId, guest.SpawnPlace, default, 0, 0) { Hp = 60 }));
        return guest;
    }

    public Guest Confirm(string uid)
    {
        FramesUntil(() => SentTo(uid) is [.., [102, 6]]);
        Say(uid, new C2H_WorldInitAck(Room.Guests[uid].UnitId));
        return Room.Guests[uid];
    }

    /// <summary>A member says something to this game, which has acted on it when this returns.</summary>
    public void Say<T>(string uid, T message) where T : struct, ILayout<T>
    {
        Relay.Post(NetGameManager.HasAuthority ? RelayType.Host : RelayType.Room, uid, codec.Write(message));
        Frames(2);
    }

    public void Replay(IEnumerable<byte[]> fromHost)
    {
        foreach (byte[] payload in fromHost) Relay.Post(RelayType.Peer, HostUid, payload);
        Frames(2);
    }

    /// <summary>On a guest: the host has taken this many dealings. Until he first says so, he has no channel.</summary>
    public void ConfirmDealings(uint count) => Say(HostUid, new H2P_ChannelNote(new(count, Oldest: 0)));

    /// <summary>On the host: a guest's side of their channel, for the test to send his dealings through.</summary>
    public ReliableChannel ChannelOf(string uid)
    {
        var his = new ReliableChannel(note => Say(uid, new C2H_ChannelNote(note)), sent => Relay.Post(RelayType.Host, uid, sent));
        his.Hear(default);
        his.Confirm();
        return his;
    }

    public List<byte[]> SentTo(string uid) =>
        [.. Sent.Where(sent => sent.TargetUid == uid && !Is<H2P_ChannelNote>(sent)).Select(sent => sent.Payload.ToArray())];

    /// <summary>The messages of one kind that the game has sent, to whomever.</summary>
    public List<T> Heard<T>() where T : struct, ILayout<T> =>
        [.. Sent.Where(Is<T>).Select(sent => codec.TryRead(sent.Payload, out T message) ? message : (T?)null).OfType<T>()];

    static bool Is<T>(RelayEventPacket sent) =>
        Catalogue.Identify(sent.Payload, atHost: sent.Scope == RelayType.Host)?.Message == typeof(T);

    static RelayEventPacket Open(byte[] frame)
    {
        RelayEncoder.TryDecode(frame.AsSpan(PacketCodec.HEADER_LEN), out var scope, out string target, out var wire);
        new RelayPayloadTransport().TryUnwrapFromReceive(wire.ToArray(), out var payload, out _);
        return new(scope, "me", target, payload);
    }

    void GoOnline()
    {
        Relaunch();
        Relay = new();
        Relay.EnterLobby();
    }
}
