using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using Thornveil.Network;

namespace Thornveil.Scenarios;

/// <summary>The direction in which a line is jammed, as its game sees it.</summary>
enum Jam { None, Out, In }

/// <summary>
/// The line between one game and the relay. It can be cut, jammed or made slow; its clock is the scenario's frames. Heartbeats
/// are never delayed, but push along all that is due, which is what a <see cref="LockstepSocket"/> waits for.
/// </summary>
sealed class Proxy : IDisposable
{
    // Of a WebSocket frame's first two bytes.
    const byte Binary = 0x82, Ping = 0x89, Pong = 0x8A, IsMasked = 0x80, LengthBits = 0x7F, InTwoBytes = 126, InEightBytes = 127;

    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly Func<Uri?> findRelay;
    volatile CancellationTokenSource cut = new();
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

    /// <summary>What goes that way piles up, and nobody notices.</summary>
    public Jam Jam { get; set; }

    public void Tick() => frame++;

    /// <summary>What is on its way is lost, and new connections fail.</summary>
    public void Cut() => cut.Cancel();

    public void Mend()
    {
        Jam = Jam.None;
        if (cut.IsCancellationRequested) cut = new();
    }

    public void Dispose()
    {
        Cut();
        listener.Dispose();
    }

    static async Task<byte[]> ReadAsync(Stream from, int count, CancellationToken isCut)
    {
        var bytes = new byte[count];
        await from.ReadExactlyAsync(bytes, isCut);
        return bytes;
    }

    static async Task<byte[]> ReadHandshakeAsync(Stream from, CancellationToken isCut)
    {
        byte[] text = [];
        while (!text.EndsWith("\r\n\r\n"u8)) text = [.. text, .. await ReadAsync(from, 1, isCut)];
        return text;
    }

    static async Task<byte[]> ReadMessageAsync(Stream from, CancellationToken isCut)
    {
        byte[] head = await ReadAsync(from, 2, isCut);
        int length = head[1] & LengthBits;
        byte[] longer = await ReadAsync(from, length switch { InTwoBytes => 2, InEightBytes => 8, _ => 0 }, isCut);
        if (length == InTwoBytes) length = BinaryPrimitives.ReadUInt16BigEndian(longer);
        else if (length == InEightBytes) length = (int)BinaryPrimitives.ReadInt64BigEndian(longer);

        int mask = (head[1] & IsMasked) == 0 ? 0 : sizeof(int);
        byte[] rest = await ReadAsync(from, mask + length, isCut);
        return [.. head, .. longer, .. rest];
    }

    /// <summary>Ours is the only message without a body.</summary>
    static bool IsHeartbeat(byte[] message) =>
        message[0] is Ping or Pong || (message[0] == Binary && (message[1] & LengthBits) == PacketCodec.HEADER_LEN);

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
            await Task.WhenAll(CarryAsync(game, relay, Jam.Out, isCut), CarryAsync(relay, game, Jam.In, isCut));
        }
    }

    async Task CarryAsync(Socket sender, Socket to, Jam way, CancellationToken isCut)
    {
        await using var from = new BufferedStream(new NetworkStream(sender));
        Queue<(byte[] Bytes, int DueFrame)> underWay = [];
        try
        {
            await to.SendAsync(await ReadHandshakeAsync(from, isCut), isCut);
            while (true)
            {
                byte[] message = await ReadMessageAsync(from, isCut);
                if (!IsHeartbeat(message)) underWay.Enqueue((message, frame + DelayFrames));
                while (Jam != way && underWay.TryPeek(out var next) && next.DueFrame <= frame)
                    await to.SendAsync(underWay.Dequeue().Bytes, isCut);
                if (IsHeartbeat(message)) await to.SendAsync(message, isCut);
            }
        }
        catch (IOException)
        {
            // The sender has hung up. What a jam has held up is lost, as with a cut.
            if (Jam == way) underWay.Clear();
            foreach (var (bytes, _) in underWay) await to.SendAsync(bytes, isCut);
            to.Shutdown(SocketShutdown.Send);
        }
    }
}
