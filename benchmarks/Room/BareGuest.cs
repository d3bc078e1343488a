using Thornveil.Network;

namespace Benchmarks;

/// <summary>A guest without a game: he says what a host needs to hear, and counts what he is sent.</summary>
sealed class BareGuest
{
    readonly GameNetworkManager connection = new();
    readonly RelayHandler relay;
    readonly MessageCodec codec = new();
    H2P_ClientID given;

    public BareGuest(Uri url, string name, string roomId)
    {
        var auth = new AuthHandler(connection);
        var rooms = new RoomHandler(connection);
        relay = new(connection);
        relay.OnRelayReceived += Hear;
        relay.FlushDeferredRelayPackets();

        var introduction = new C2H_PlayerInfo(0, RoleId: 1, name, Hp: 100, Mp: 100, 0, 0, 0, 0, 0, 0, 0, 0, 0);
        connection.OnConnected += () => auth.SendAuth(name, "", Wire.VersionCode);
        auth.OnAccepted += _ => rooms.JoinRoom(roomId, "", _ => relay.SendToHost(codec.Write(introduction)));
        connection.Connect(url);
    }

    public bool HasWorld { get; private set; }

    public int UnitsInLastTick { get; private set; }

    public long ReceivedBytes => relay.Transport.ReceivedWireBytes;

    public void Update() => connection.Update();

    public void TellState() => relay.SendToHost(
        codec.Write(new C2H_PlayerState(new(given.PlayerUnitId, new(given.SpawnJ, given.SpawnI), default, 0, 0))));

    /// <summary>To all the others, a thousand times: 16 kB that unpack to 4 MB.</summary>
    public void Flood()
    {
        byte[] bomb = relay.Transport.WrapForSend(new byte[RelayPayloadTransport.RelayMaxUncompressedPayloadBytes]).ToArray();
        relay.Transport.RelayLz4Enabled = false;
        for (int n = 0; n < 1000; n++) relay.SendToRoom(bomb);
    }

    public void Leave() => connection.Disconnect();

    void Hear(RelayEventPacket packet)
    {
        if (codec.TryRead(packet.Payload, out H2R_EntityUpdate tick)) UnitsInLastTick = tick.Rows.Count;
        if (codec.TryRead(packet.Payload, out H2P_ClientID id)) given = id;
        if (!codec.TryRead(packet.Payload, out WorldInitSeg_Done _)) return;
        HasWorld = true;
        relay.SendToHost(codec.Write(new C2H_WorldInitAck(given.PlayerUnitId)));
    }
}
