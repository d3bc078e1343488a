using System.Net;
using System.Net.WebSockets;

namespace Thornveil.Relay;

/// <summary>One WebSocket. Its frames are handled one after the other, and nobody who sends to it ever waits for it.</summary>
/// <param name="address">The <see cref="Household"/> from which it comes.</param>
sealed class Connection(IPAddress address, RelayOptions limits)
{
    static readonly TimeSpan TimeToSayGoodbye = TimeSpan.FromSeconds(1);

    readonly Outbox outbox = new(sendsAtOnce: true);
    readonly RateLimiter limiterOutsideRooms = new(limits.GuestBytesPerSecond);
    readonly CancellationTokenSource cut = new();
    readonly TimeSpan opened = MonotonicClock.Now;
    FrameReader? reader;
    TimeSpan lastHeard = MonotonicClock.Now, lastTook = MonotonicClock.Now;
    long framesTaken;

    public IPAddress Address => address;

    /// <summary>Null until it has authenticated.</summary>
    public Player? Player { get; set; }

    /// <summary>What waits for it, with the message that is coming in.</summary>
    public long HeldBytes => outbox.QueuedBytes + (reader?.HeldBytes ?? 0);

    /// <summary>Why the relay ended it, if it did.</summary>
    public string? CutReason { get; private set; }

    /// <summary>One long message from a guest would hold up all who share his limiter.</summary>
    int LongestFrame => Player switch
    {
        null => Request.MaxBytes,
        { Room: { } room } when room.Host == Player => Wire.MaxFrameBytes,
        _ => Wire.MaxGuestFrameBytes,
    };

    public void Send(byte[] frame)
    {
        if (outbox.QueuedBytes + frame.Length > limits.MaxQueuedBytes) Cut("too much is waiting for it");
        if (CutReason is null) outbox.Add(frame);
    }

    public void Cut(string reason)
    {
        CutReason ??= reason;

        // The caller may hold a lock, under which the connection must not begin to shut down.
        _ = cut.CancelAsync();
    }

    public void CutIfOverdue(TimeSpan now)
    {
        if (outbox.QueuedBytes == 0 || outbox.SentFrames != framesTaken) lastTook = now;
        framesTaken = outbox.SentFrames;

        if (Player is null && now - opened > limits.TimeToAuthenticate) Cut("it did not authenticate");
        else if (now - lastHeard > limits.LongestSilence) Cut("it is silent");
        else if (now - lastTook > limits.LongestSilence) Cut("it does not read");
    }

    public async Task RunAsync(WebSocket socket, Lobby lobby, CancellationToken stopping)
    {
        await using var stopper = stopping.Register(SayGoodbye);
        var sending = outbox.SendAllAsync(socket, cut.Token);
        reader = new(socket);
        try
        {
            while (await reader.ReadAsync(LongestFrame, cut.Token) is { } frame)
            {
                lastHeard = MonotonicClock.Now;

                // Nothing more is read from it meanwhile, so a flood fills the sender's own line, and not those of his room.
                var limiter = Player?.Room?.LimiterOf(this) ?? limiterOutsideRooms;
                var wait = limiter.Count(frame.Length);
                if (wait > TimeSpan.Zero) await Task.Delay(wait, cut.Token);
                lobby.Receive(this, frame.Span);
            }
        }
        catch (InvalidDataException tooLong)
        {
            Cut(tooLong.Message);
        }
        catch (Exception e) when (e is WebSocketException or OperationCanceledException or IOException)
        {
            // The usual end of a line that breaks.
        }
        catch (Exception fault)
        {
            Cut($"an error in the relay: {fault}");
        }

        SayGoodbye();
        await sending.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
    }

    void SayGoodbye()
    {
        outbox.Complete();
        cut.CancelAfter(TimeToSayGoodbye);
    }
}
