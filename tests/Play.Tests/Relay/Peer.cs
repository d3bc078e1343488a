using System.Net.WebSockets;
using System.Text;
using System.Text.Json.Nodes;

namespace Play.Tests;

/// <summary>A client that knows nothing of the protocol library, so that a mistake shared by game and relay is noticed.</summary>
sealed class Peer : IDisposable
{
    /// <summary>Only ends a test that hangs.</summary>
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(60);

    /// <summary>Another test sets a proxy for all of this process while it runs.</summary>
    readonly ClientWebSocket socket = new() { Options = { Proxy = null } };

    readonly byte[] buffer = new byte[64 << 10];

    public string Secret { get; private init; } = "";

    public string Uid => (string)Welcome["uid"]!;

    /// <summary>The data of the answer to its authentication.</summary>
    public JsonNode Welcome { get; private set; } = null!;

    /// <param name="origin">What a browser says of the page that connects.</param>
    /// <param name="forwardedFor">What a proxy says of the one who connects.</param>
    public static async Task<Peer> Connect(
        Uri url, string secret = "", string? trustedThumbprint = null, string? origin = null, string? forwardedFor = null)
    {
        var peer = new Peer { Secret = secret };
        if (origin is not null) peer.socket.Options.SetRequestHeader("Origin", origin);
        if (forwardedFor is not null) peer.socket.Options.SetRequestHeader("X-Forwarded-For", forwardedFor);
        peer.socket.Options.RemoteCertificateValidationCallback =
            (_, shown, _, _) => shown!.GetCertHashString() == trustedThumbprint;
        await peer.socket.ConnectAsync(url, default);
        return peer;
    }

    public static async Task<Peer> SignIn(Uri url, string? secret = null, string? forwardedFor = null)
    {
        var peer = await Connect(url, secret ?? $"secret-{Guid.NewGuid()}", forwardedFor: forwardedFor);
        peer.Welcome = (await peer.Ask("auth", $""" "uid":"{peer.Secret}","channel":"1","version":1 """))["data"]!;
        return peer;
    }

    public static byte[] Hex(string digits) => Convert.FromHexString(digits.Replace(" ", ""));

    public static byte[] Frame(byte type, byte[] body) =>
        [0x54, 0x56, type, .. BitConverter.GetBytes(body.Length).Reverse(), .. body];

    public static byte[] RequestFrame(string command, string keys) =>
        Frame(1, Encoding.UTF8.GetBytes($$"""{"cmd":"{{command}}",{{keys.Trim()}},"request_id":"r_1"}"""));

    public static string RoomKeys(string id, int players = 6, string password = "", string description = "") => $"""
        "room_id":"{id}","level_id":"普通","host_name":"小禾","max_count":{players},"room_name":"向阳坡","password":"{password}",
        "desc":"{description}","world_height":512,"world_width":2560
        """;

    public void Dispose() => socket.Dispose();

    public Task Send(byte[] frame) => socket.SendAsync(frame, WebSocketMessageType.Binary, true, default);

    /// <summary>The rest of the message never comes.</summary>
    public Task SendBeginning(byte[] frame) => socket.SendAsync(frame, WebSocketMessageType.Binary, false, default);

    public async Task<JsonNode> Ask(string command, string keys)
    {
        await Send(RequestFrame(command, keys));
        var reply = await NextJson(type: 2);
        Assert.Equal("r_1", (string?)reply["request_id"]);
        return reply;
    }

    /// <summary>Like the next two, it returns the code of the reply.</summary>
    public async Task<string> Create(string id, int players = 6, string password = "", string description = "") =>
        $"{(await Ask("room.create", RoomKeys(id, players, password, description)))["code"]}";

    public async Task<string> Join(string id, string password = "") =>
        $"{(await Ask("room.join", $""" "room_id":"{id}","password":"{password}" """))["code"]}";

    public async Task<string> Leave(string id) => $"{(await Ask("room.leave", $""" "room_id":"{id}" """))["code"]}";

    /// <summary>The next frames must be these events, each about that player.</summary>
    public async Task Hears(Peer about, params string[] events)
    {
        foreach (string name in events)
        {
            var heard = await NextJson(type: 3);
            Assert.Equal((name, about.Uid), ((string?)heard["event"], (string?)heard["uid"]));
        }
    }

    /// <summary>Nothing else has come before the answer to a heartbeat.</summary>
    public async Task HearsNothing()
    {
        await Send(Hex("54 56 1E 00 00 00 00"));
        Assert.Equal(Hex("54 56 1F 00 00 00 00"), await Next());
    }

    public async Task<JsonNode> NextJson(byte type)
    {
        byte[] frame = (await Next(withPushes: type == 12))!;
        Assert.Equal(Frame(type, frame[7..]), frame);
        return JsonNode.Parse(frame.AsSpan(7))!;
    }

    /// <summary>Null when the relay has ended the connection. Pushed lists, which come at any time, are passed over.</summary>
    public async Task<byte[]?> Next(bool withPushes = false)
    {
        using var patience = new CancellationTokenSource(Patience);
        var frame = new MemoryStream();
        try
        {
            for (bool isWhole = false; !isWhole;)
            {
                var piece = await socket.ReceiveAsync(buffer, patience.Token);
                if (piece.MessageType == WebSocketMessageType.Close) return null;
                frame.Write(buffer, 0, piece.Count);
                isWhole = piece.EndOfMessage;
            }
        }
        catch (WebSocketException)
        {
            return null;
        }
        return frame.GetBuffer()[2] == 12 && !withPushes ? await Next() : frame.ToArray();
    }
}
