using Thornveil;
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

    /// <summary>Cheap messages that would cause much work: piles that stay, corrections of many cells, copies for all.</summary>
    public void Waste()
    {
        var sky = new Vector2(given.SpawnJ + 20, given.SpawnI + 60);
        var apple = UnitManager.GetDropItemInfo(ItemIDConst.ITEM_ID_Apple, 1);
        StackRow[] bag = [.. Enumerable.Repeat(new StackRow(ItemIDConst.ITEM_ID_Apple, 1), 40)];
        BulletRow[] volley = [.. Enumerable.Repeat(new BulletRow(given.PlayerUnitId + 1, sky, default), 500)];
        for (int n = 0; n < 2500; n++)
        {
            var (i, j) = ((short)(given.SpawnI + n % 20), (short)(given.SpawnJ + n / 20 % 50));
            Tell(new C2H_PlayerState(new(given.PlayerUnitId, sky, default, 0, 0) { Hp = 100 }));
            Tell(new C2H_PlayerDeath(given.PlayerUnitId, sky, 0, 0, 0, -1, -1, bag));
            Tell(new C2H_EntitySpawn(0, UnitType.ITEM, 0, sky, 0, Velocity: 0, 0, default, apple));
            Tell(new C2H_TileChanged(IsPlace: true, i, j, 0, 0, ItemIDConst.ITEM_ID_Wooden_Chest, 1));
            Tell(new C2H_LiquidChanged(i, j, LiquidKind.Water, 255));
            Tell(new C2H_BulletSpawn(given.PlayerUnitId + 1 + (uint)n, 0, sky, 0, Velocity: 1, given.PlayerUnitId, default));
            Tell(new C2H_BulletUpdate(volley));
        }

        void Tell<T>(T message) where T : struct, ILayout<T> => relay.SendToHost(codec.Write(message));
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
