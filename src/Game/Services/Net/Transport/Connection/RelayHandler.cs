using System.Buffers;

namespace Thornveil.Network;

/// <summary>
/// Carries the game's own messages between the members of a room. A payload begins with its message id. What arrives while
/// the world is still being built is held until the game layer is ready for it.
/// </summary>
public sealed class RelayHandler
{
    public const int MaxDeferredRelayPackets = 6144;

    /// <summary>What a payload costs besides its bytes, as <see cref="GameNetworkManager.MaxWorkAFrame"/> counts.</summary>
    const int WorkOfAPayload = 1024;

    /// <summary>Every cell that changes sets the world's rules to work, and costs this many times its bytes.</summary>
    const int WorkOfACellsByte = 16;

    /// <summary>A minute's ticks of a lively place.</summary>
    const int MaxDeferredBytes = 16 << 20;

    const int FailuresAlwaysLogged = 4;

    static readonly byte[] ListsOfCells =
    [
        Catalogue.MarkOf<H2R_TileChanged>().Head[0], Catalogue.MarkOf<H2R_WallChanged>().Head[0],
        Catalogue.MarkOf<H2R_LiquidUpdate>().Head[0],
    ];

    readonly GameNetworkManager manager;
    readonly Queue<RelayEventPacket> deferredRelayPackets = new();
    readonly ArrayBufferWriter<byte> frameBuffer = new();
    bool isConsumerReady;
    int deferredBytes, failureCount;

    public RelayHandler(GameNetworkManager manager)
    {
        this.manager = manager;
        manager.Dispatcher.OnRelayEvent += Receive;
    }

    /// <summary>The payload is unwrapped and never empty.</summary>
    public event Action<RelayEventPacket>? OnRelayReceived;

    /// <summary>After it, for a packet that was addressed to the host.</summary>
    public event Action<RelayEventPacket>? OnRelayFromHost;

    /// <summary>Asked before anything is unpacked, with the sender's uid, the payload's full length and its work.</summary>
    public Func<string, int, int, bool>? Admits { get; set; }

    public RelayPayloadTransport Transport { get; } = new();

    /// <summary>What a payload that is unpacked costs whoever takes it in, in bytes.</summary>
    public static int WorkOf(ReadOnlySpan<byte> payload) => WorkOf(payload[0], payload.Length);

    // A payload is copied, so its buffer can be used again at once.

    public void SendToHost(ReadOnlySpan<byte> payload) => Send(RelayType.Host, "", payload);

    public void SendToRoom(ReadOnlySpan<byte> payload) => Send(RelayType.Room, "", payload);

    public void SendToPeer(string targetUid, ReadOnlySpan<byte> payload) => Send(RelayType.Peer, targetUid, payload);

    /// <summary>The game layer listens now: what was held is delivered in order, and from here on nothing is held.</summary>
    public void FlushDeferredRelayPackets()
    {
        isConsumerReady = true;
        while (deferredRelayPackets.Count > 0) Deliver(TakeDeferred());
    }

    /// <summary>A room is entered or left: what was held is stale, and the next game layer is not there yet.</summary>
    internal void StartAfresh()
    {
        isConsumerReady = false;
        deferredRelayPackets.Clear();
        deferredBytes = 0;
    }

    static int WorkOf(byte message, int length) =>
        WorkOfAPayload + length * (ListsOfCells.Contains(message) ? WorkOfACellsByte : 1);

    void Send(RelayType scope, string targetUid, ReadOnlySpan<byte> payload) =>
        manager.Send(RelayEncoder.Encode(frameBuffer, scope, targetUid, Transport.WrapForSend(payload)));

    void Receive(RelayEventPacket wire)
    {
        var (message, length) = RelayPayloadTransport.Describe(wire.Payload);
        int work = WorkOf(message, length);
        if (Admits?.Invoke(wire.SenderUid, length, work) == false) return;

        manager.CountWork(work);
        if (!Transport.TryUnwrapFromReceive(wire.Payload, out var payload, out string error)) NoteFailure(wire, error);
        else if (isConsumerReady) Deliver(wire with { Payload = payload });
        else Hold(wire with { Payload = payload });
    }

    void Deliver(RelayEventPacket packet)
    {
        OnRelayReceived?.Invoke(packet);
        if (packet.Scope == RelayType.Host) OnRelayFromHost?.Invoke(packet);
    }

    void Hold(RelayEventPacket packet)
    {
        deferredRelayPackets.Enqueue(packet);
        deferredBytes += packet.Payload.Count;
        while (deferredRelayPackets.Count > MaxDeferredRelayPackets || deferredBytes > MaxDeferredBytes)
        {
            TakeDeferred();
            Log.WarningOnce("[RelayHandler] 联机 relay 预缓冲已满，丢弃最早一条（游戏层仍未 Initialize）");
        }
    }

    RelayEventPacket TakeDeferred()
    {
        var earliest = deferredRelayPackets.Dequeue();
        deferredBytes -= earliest.Payload.Count;
        return earliest;
    }

    /// <summary>Ever more rarely, so that a broken peer cannot fill the log.</summary>
    void NoteFailure(RelayEventPacket wire, string error)
    {
        failureCount++;
        if (failureCount > FailuresAlwaysLogged && !BitOperations.IsPow2(failureCount)) return;
        Debug.LogError($"[RelayTransport] 丢弃无法解码的 relay payload sender={wire.SenderUid} scope={wire.Scope} "
            + $"wireLen={wire.Payload.Count} failureCount={failureCount} error={error}");
    }
}
