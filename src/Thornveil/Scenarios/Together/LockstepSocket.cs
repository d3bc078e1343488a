using Engine.Time;
using Thornveil.Network;

namespace Thornveil.Scenarios;

/// <summary>
/// Keeps a scenario's frames from running ahead of the network. Each frame sends a heartbeat and waits for the answer to the
/// one before, so whatever a game says reaches the others within four frames, however slow the machine is.
/// </summary>
sealed class LockstepSocket(IRelaySocket line) : IRelaySocket
{
    static readonly byte[] Heartbeat = PacketCodec.BuildFrame(MsgType.HeartbeatRequest);

    readonly Queue<SocketEvent> arrived = [];
    int lastFrame = -1, unansweredHeartbeats;
    bool hasOpened, hasEnded;

    public long QueuedBytes => line.QueuedBytes;

    /// <summary>For all connections that this game opens from now on.</summary>
    public static void Install() =>
        ThornveilNetworkSession.Instance.Connection.OpenSocket = url => new LockstepSocket(new RelaySocket(url));

    public SocketEvent? TakeEvent()
    {
        if (lastFrame != Clock.Frame) CatchUp();
        return arrived.TryDequeue(out var next) ? next : null;
    }

    public void Send(ReadOnlySpan<byte> frame)
    {
        if (frame.SequenceEqual(Heartbeat)) unansweredHeartbeats++;
        line.Send(frame);
    }

    public Task CloseAsync() => line.CloseAsync();

    public void Abort() => line.Abort();

    /// <summary>The waiting ends: a socket gives up by itself on a line that does not open or answer.</summary>
    void CatchUp()
    {
        lastFrame = Clock.Frame;
        Send(Heartbeat);
        for (Collect(); !hasEnded && (!hasOpened || unansweredHeartbeats > 1); Collect()) Thread.Sleep(1);
    }

    void Collect()
    {
        while (line.TakeEvent() is { } next)
        {
            hasOpened |= next is SocketEvent.Opened;
            hasEnded |= next is SocketEvent.Closed;
            if (next is SocketEvent.Received([_, _, (byte)MsgType.HeartbeatReply, ..])) unansweredHeartbeats--;
            else arrived.Enqueue(next);
        }
    }
}
