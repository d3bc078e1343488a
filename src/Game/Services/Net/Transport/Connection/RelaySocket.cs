using System.Collections.Concurrent;
using System.Net.WebSockets;

namespace Thornveil.Network;

public abstract record SocketEvent
{
    public sealed record Opened : SocketEvent;

    public sealed record Received(byte[] Frame) : SocketEvent;

    /// <summary>The last event of every socket, whether it was ever open or not.</summary>
    /// <param name="Error">For the log; null when the other side said goodbye.</param>
    /// <param name="Advice">For the player: what happened, and what helps.</param>
    public sealed record Closed(string? Error, string Advice = Dialer.LineIsGone) : SocketEvent;
}

/// <summary>One attempt to connect, and the connection that may come of it. None of its calls blocks.</summary>
public interface IRelaySocket
{
    /// <summary>What has been handed to <see cref="Send"/> and has not gone out yet.</summary>
    long QueuedBytes { get; }

    /// <summary>Null when nothing more has happened.</summary>
    SocketEvent? TakeEvent();

    /// <summary>It keeps a copy.</summary>
    void Send(ReadOnlySpan<byte> frame);

    /// <summary>What is queued still gets a moment to go out; the task ends after that.</summary>
    Task CloseAsync();

    /// <summary>Nothing more goes out, not even what the system would still send whenever the line is back.</summary>
    void Abort();
}

/// <summary>A WebSocket that works on other threads, and keeps what happens until the frame asks for it.</summary>
public sealed class RelaySocket : IRelaySocket
{
    static readonly TimeSpan TimeToSayGoodbye = TimeSpan.FromSeconds(1);

    /// <summary>A line that has gone dead without closing, as a lost wireless one does, shows in an unanswered ping.</summary>
    static readonly TimeSpan PingInterval = TimeSpan.FromSeconds(3), PingTimeout = TimeSpan.FromSeconds(10);

    /// <summary>While this much has arrived and waits for the frames, the socket is not read and the relay must wait.</summary>
    const long MaxWaitingBytes = 32 << 20;

    /// <summary>About what an event costs in memory besides its bytes.</summary>
    const int OverheadBytes = 128;

    static readonly TimeSpan TimeToCatchUp = TimeSpan.FromMilliseconds(5);

    readonly ConcurrentQueue<SocketEvent> events = new();
    readonly Outbox outbox = new();
    readonly CancellationTokenSource end = new();
    readonly Task running;
    readonly Dialer dialer;
    long waitingBytes;

    public RelaySocket(Uri url)
    {
        dialer = new(url);
        running = Task.Run(RunAsync);
    }

    public long QueuedBytes => outbox.QueuedBytes;

    public SocketEvent? TakeEvent()
    {
        if (!events.TryDequeue(out var next)) return null;
        if (next is SocketEvent.Received(var frame)) Interlocked.Add(ref waitingBytes, -frame.Length - OverheadBytes);
        return next;
    }

    public void Send(ReadOnlySpan<byte> frame) => outbox.AddCopy(frame);

    public Task CloseAsync()
    {
        outbox.Complete();
        end.CancelAfter(TimeToSayGoodbye);
        return running;
    }

    public void Abort()
    {
        dialer.Abort();
        end.Cancel();
    }

    async Task RunAsync()
    {
        using var socket = new ClientWebSocket { Options = { KeepAliveInterval = PingInterval, KeepAliveTimeout = PingTimeout } };
        var sending = Task.CompletedTask;
        try
        {
            await dialer.ConnectAsync(socket, end.Token);
            events.Enqueue(new SocketEvent.Opened());
            sending = outbox.SendAllAsync(socket, end.Token);

            var reader = new FrameReader(socket);
            while (await reader.ReadAsync(Wire.MaxFrameBytes, end.Token) is { } frame)
            {
                Interlocked.Add(ref waitingBytes, frame.Length + OverheadBytes);
                events.Enqueue(new SocketEvent.Received(frame.ToArray()));
                while (Volatile.Read(ref waitingBytes) > MaxWaitingBytes) await Task.Delay(TimeToCatchUp, end.Token);
            }
            events.Enqueue(new SocketEvent.Closed(null));
        }
        catch (Exception e)
        {
            // Whatever went wrong, reconnecting begins only with this event.
            events.Enqueue(new SocketEvent.Closed(e.GetBaseException().Message, dialer.Explain(e)));
        }

        _ = CloseAsync();
        await sending.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
    }
}
