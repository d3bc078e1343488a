using System.Diagnostics;
using System.Net.WebSockets;
using System.Runtime.InteropServices;
using System.Text.Json.Nodes;
using Thornveil.Network;

namespace Benchmarks;

/// <summary>A member of a room who sends payloads that end in a <see cref="Stamp"/>, and times those that arrive.</summary>
sealed class LoadClient(int seat) : IDisposable
{
    const int HostBytes = 2000, GuestBytes = 100, StampBytes = 16;

    readonly ClientWebSocket socket = new();
    readonly byte[] frame = seat == 0 ? RelayEncoder.ToRoom(new byte[HostBytes]) : RelayEncoder.ToHost(new byte[GuestBytes]);
    readonly int[] lastTickFrom = new int[Wire.MaxPlayersInRoom];

    public List<double> Delays { get; } = [];

    public int OutOfOrder { get; private set; }

    public Task ConnectAsync(Uri url) => socket.ConnectAsync(url, default);

    public async Task EnterRoomAsync(int room)
    {
        await AskAsync(new() { ["cmd"] = ControlCommand.Auth, ["uid"] = $"{room}/{seat}" });
        await AskAsync(new()
        {
            ["cmd"] = seat == 0 ? ControlCommand.Create : ControlCommand.Join,
            ["room_id"] = $"room{room}",
            ["max_count"] = Wire.MaxPlayersInRoom,
        });
    }

    /// <summary>Ticks count from 1. The warm-up's count from below 0, and are not timed.</summary>
    public void Send(int tick)
    {
        MemoryMarshal.Write(frame.AsSpan(^StampBytes), new Stamp(Stopwatch.GetTimestamp(), tick, seat));
        socket.SendAsync(frame, WebSocketMessageType.Binary, true, default).Wait();
    }

    /// <summary>Until it is disposed.</summary>
    public async Task ListenAsync()
    {
        var reader = new FrameReader(socket);
        while (await reader.ReadAsync(Wire.MaxFrameBytes, default) is { } arrived)
        {
            if (PacketCodec.ParseHeader(arrived.Span)?.MsgType is not (MsgType.RelayEvent or MsgType.RelayRequest)) continue;
            var stamp = MemoryMarshal.Read<Stamp>(arrived.Span[^StampBytes..]);
            if (stamp.Tick < 1) continue;

            Delays.Add(Stopwatch.GetElapsedTime(stamp.SentAt).TotalSeconds);
            if (stamp.Tick != ++lastTickFrom[stamp.Seat]) OutOfOrder++;
        }
    }

    public void Dispose() => socket.Dispose();

    async Task AskAsync(JsonObject request)
    {
        await socket.SendAsync(request.ToFrame(MsgType.ControlRequest), WebSocketMessageType.Binary, true, default);
        var reader = new FrameReader(socket);
        while (await reader.ReadAsync(Wire.MaxFrameBytes, default) is { } arrived)
            if (PacketCodec.ParseHeader(arrived.Span)?.MsgType == MsgType.ControlReply) return;
    }

    readonly record struct Stamp(long SentAt, int Tick, int Seat);
}
