using System.Net;
using System.Net.Sockets;
using System.Threading.Channels;
using Thornveil.Network;

namespace Thornveil.Scenarios;

/// <summary>The line between one game and the relay. It can be cut, or made slow; its clock is the scenario's frames.</summary>
sealed class Proxy : IDisposable
{
    const int ChunkBytes = 64 << 10;

    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly Func<Uri?> findRelay;
    volatile CancellationTokenSource cut = new();
    volatile TaskCompletionSource nextFrame = new(TaskCreationOptions.RunContinuationsAsynchronously);
    volatile int frame;

    public Proxy(Func<Uri?> findRelay)
    {
        this.findRelay = findRelay;
        listener.Start();
        _ = AcceptAsync();
    }

    public Uri Url => new($"ws://{listener.LocalEndpoint}{Wire.Path}");

    /// <summary>In each direction.</summary>
    public int DelayFrames { get; set; }

    public void Tick()
    {
        frame++;
        Interlocked.Exchange(ref nextFrame, new(TaskCreationOptions.RunContinuationsAsynchronously)).SetResult();
    }

    /// <summary>What is on its way is lost, and new connections fail.</summary>
    public void Cut() => cut.Cancel();

    public void Mend()
    {
        if (cut.IsCancellationRequested) cut = new();
    }

    public void Dispose()
    {
        Cut();
        listener.Dispose();
    }

    async Task AcceptAsync()
    {
        while (true) _ = ServeAsync(await listener.AcceptSocketAsync(), cut.Token);
    }

    /// <summary>However it ends, both sockets are closed, and that is all that either side may learn.</summary>
    async Task ServeAsync(Socket game, CancellationToken isCut)
    {
        using (game)
        {
            if (findRelay() is not { } url) return;
            using var relay = new Socket(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
            game.NoDelay = true;
            await relay.ConnectAsync(IPAddress.Loopback, url.Port, isCut);

            // What a game sends as its last words must arrive even if nothing can be sent back to it any more.
            await Task.WhenAll(CarryAsync(game, relay, isCut), CarryAsync(relay, game, isCut));
        }
    }

    async Task CarryAsync(Socket from, Socket to, CancellationToken isCut)
    {
        var underWay = Channel.CreateUnbounded<(byte[] Bytes, int DueFrame)>();
        _ = ReadAsync(from, underWay.Writer, isCut);
        await foreach (var (bytes, dueFrame) in underWay.Reader.ReadAllAsync(isCut))
        {
            for (var tick = nextFrame; frame < dueFrame; tick = nextFrame) await tick.Task.WaitAsync(isCut);
            await to.SendAsync(bytes, isCut);
        }
        to.Shutdown(SocketShutdown.Send);
    }

    async Task ReadAsync(Socket from, ChannelWriter<(byte[], int)> underWay, CancellationToken isCut)
    {
        try
        {
            var chunk = new byte[ChunkBytes];
            for (int length; (length = await from.ReceiveAsync(chunk, isCut)) > 0;)
                underWay.TryWrite((chunk[..length], frame + DelayFrames));
        }
        finally
        {
            underWay.Complete();
        }
    }
}
