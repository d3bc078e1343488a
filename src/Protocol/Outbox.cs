using System.Buffers;
using System.Net.WebSockets;
using System.Threading.Channels;

namespace Thornveil.Network;

/// <summary>The frames that wait for a WebSocket, which takes one at a time. Any thread may add, and none waits.</summary>
/// <param name="sendsAtOnce">A thread that adds to an idle outbox begins the sending itself, which saves a thread switch.</param>
public sealed class Outbox(bool sendsAtOnce = false)
{
    /// <summary>About what a frame costs in memory besides its bytes; a flood of tiny ones must count too.</summary>
    const int OverheadBytes = 32;

    /// <summary>Not the shared pool, which keeps a buffer for the thread that returned it.</summary>
    static readonly ArrayPool<byte> Buffers = ArrayPool<byte>.Create();

    readonly Channel<Frame> frames =
        Channel.CreateUnbounded<Frame>(new() { SingleReader = true, AllowSynchronousContinuations = sendsAtOnce });

    long queuedBytes, sentFrames;

    public long QueuedBytes => Volatile.Read(ref queuedBytes);

    public long SentFrames => Volatile.Read(ref sentFrames);

    public void Add(byte[] frame) => Add(new Frame(frame, frame.Length, IsRented: false));

    /// <summary>For callers that build all their frames in one buffer. It leaves no garbage.</summary>
    public void AddCopy(ReadOnlySpan<byte> frame)
    {
        byte[] copy = Buffers.Rent(frame.Length);
        frame.CopyTo(copy);
        Add(new Frame(copy, frame.Length, IsRented: true));
    }

    /// <summary>What is queued is still sent; later frames are dropped.</summary>
    public void Complete() => frames.Writer.TryComplete();

    /// <summary>Sends until the outbox is complete and empty, and then says goodbye.</summary>
    public async Task SendAllAsync(WebSocket socket, CancellationToken cancel)
    {
        try
        {
            while (await frames.Reader.WaitToReadAsync(cancel).ConfigureAwait(false))
            {
                while (frames.Reader.TryPeek(out var frame))
                {
                    var bytes = frame.Buffer.AsMemory(0, frame.Length);
                    await socket.SendAsync(bytes, WebSocketMessageType.Binary, true, cancel).ConfigureAwait(false);
                    if (frame.IsRented) Buffers.Return(frame.Buffer);
                    DropNext();
                    Interlocked.Increment(ref sentFrames);
                }
            }
            await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, cancel).ConfigureAwait(false);
        }
        finally
        {
            // What can no longer be sent must not count for ever.
            Complete();
            while (DropNext()) { }

            // It may be the adding thread that has found the line broken, and it may hold locks. Whatever awaits the end of
            // this continues on another.
            await Task.Yield();
        }
    }

    void Add(Frame frame)
    {
        Count(frame.Length + OverheadBytes);
        if (!frames.Writer.TryWrite(frame)) Count(-frame.Length - OverheadBytes);
    }

    bool DropNext()
    {
        if (!frames.Reader.TryRead(out var frame)) return false;
        Count(-frame.Length - OverheadBytes);
        return true;
    }

    void Count(long bytes) => Interlocked.Add(ref queuedBytes, bytes);

    readonly record struct Frame(byte[] Buffer, int Length, bool IsRented);
}
