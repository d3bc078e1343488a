using System.Text;
using System.Text.Json.Nodes;
using Engine.Time;
using Thornveil.Network;

namespace Thornveil.Tests;

/// <summary>Takes the place of the game's sockets, and says literally what a test wants the relay to say.</summary>
public sealed class ScriptedRelay : IRelaySocket
{
    public const string RoomJson = """{"room_id":"r1","host_uid":"boss","max_count":2,"world_height":64,"world_width":96}""";

    readonly Queue<SocketEvent> events = [];

    public ScriptedRelay() => Session.Connection.OpenSocket = _ =>
    {
        Attempts.Add(Clock.Real);
        events.Enqueue(IsUp ? new SocketEvent.Opened() : new SocketEvent.Closed("refused", "没有人"));
        return this;
    };

    public static ThornveilNetworkSession Session => ThornveilNetworkSession.Instance;

    public bool IsUp { get; set; } = true;

    /// <summary>When the game tried to connect.</summary>
    public List<double> Attempts { get; } = [];

    public List<byte[]> Sent { get; } = [];

    /// <summary>How often the game has cut its own line.</summary>
    public int Aborts { get; private set; }

    public IEnumerable<JsonNode> Requests => Sent.Where(frame => frame[2] == 1).Select(frame => JsonNode.Parse(frame.AsSpan(7))!);

    long IRelaySocket.QueuedBytes => 0;

    public static byte[] Hex(string digits) => Convert.FromHexString(digits.Replace(" ", ""));

    /// <summary>Up to the request to authenticate.</summary>
    public static void BeginEntry()
    {
        var role = QuickStart.ChooseCharacter(withKit: false);
        Session.RememberSelectedRole(role.id, "小禾", 0);
        ThornveilNetPortalTestHelper.Ensure().BeginFromPortal();
        RunningApp.Frames(2);
    }

    public void EnterLobby()
    {
        BeginEntry();
        Accept("auth", """{"uid":"me"}""");
    }

    /// <summary>Drops the line, and lets the game's first attempt through.</summary>
    public void DropAndAuthenticate(string data)
    {
        Drop();
        RunningApp.Seconds(1.1f);
        Accept("auth", data);
    }

    public void Drop()
    {
        events.Enqueue(new SocketEvent.Closed(null));
        RunningApp.Frames();
    }

    public void Accept(string command, string data) => Answer(command, $""" "code":0,"data":{data} """);

    /// <summary>Answers the latest request with that command.</summary>
    public void Answer(string command, string keys, byte type = 2)
    {
        var request = Requests.Last(sent => (string?)sent["cmd"] == command);
        Say(type, Encoding.UTF8.GetBytes($$"""{"request_id":"{{request["request_id"]}}",{{keys}}}"""));
    }

    public void Announce(string name, string uid = "boss") =>
        Say(3, Encoding.UTF8.GetBytes($$"""{"event":"{{name}}","uid":"{{uid}}"}"""));

    public void PassToRoom(string sender, params byte[] payload) =>
        Say(21, [2, (byte)sender.Length, 0, .. Encoding.UTF8.GetBytes(sender), .. payload]);

    /// <summary>Plays no frame, so that many payloads can arrive in one.</summary>
    public void Post(RelayType scope, string sender, ReadOnlySpan<byte> payload) =>
        events.Enqueue(new SocketEvent.Received(RelayEventPacket.BuildFrame(scope, sender, "", payload)));

    public void Say(byte type, byte[] body) =>
        Deliver([0x54, 0x56, type, .. BitConverter.GetBytes(body.Length).Reverse(), .. body]);

    public void Deliver(byte[] frame)
    {
        events.Enqueue(new SocketEvent.Received(frame));
        RunningApp.Frames();
    }

    SocketEvent? IRelaySocket.TakeEvent() => events.TryDequeue(out var next) ? next : null;

    void IRelaySocket.Send(ReadOnlySpan<byte> frame) => Sent.Add(frame.ToArray());

    Task IRelaySocket.CloseAsync()
    {
        events.Clear();
        return Task.CompletedTask;
    }

    void IRelaySocket.Abort() => Aborts++;
}
