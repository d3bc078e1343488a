using System.Text.Json;
using System.Text.Json.Nodes;

namespace Thornveil.Network;

/// <summary>What a request's "cmd" can be.</summary>
public static class ControlCommand
{
    public const string Auth = "auth", Create = "room.create", Join = "room.join", Leave = "room.leave";

    /// <summary>By the host alone. It names a guest, who is out at once and cannot join this room again.</summary>
    public const string Kick = "room.kick";
}

public static class ControlEventName
{
    public const string UserJoined = "room.user.joined";
    public const string UserLeft = "room.user.left";
    public const string UserOnline = "room.user.online";
    public const string UserOffline = "room.user.offline";
    public const string UserKicked = "room.user.kicked";
    public const string Kicked = "room.kicked";
    public const string Paused = "room.paused";
    public const string Resumed = "room.resumed";
    public const string Dissolved = "room.dissolved";
    public const string Broadcast = "system.broadcast";
}

/// <summary>What the relay tells the members of a room unasked.</summary>
/// <param name="Uid">The player whom it is about.</param>
public sealed record ControlEventData(string Event, string RoomId, string Uid, string HostUid, string Reason = "")
{
    public string Content { get; init; } = "";
    public RoomSummary? Summary { get; init; }
    public long Ts { get; init; }

    public static ControlEventData Read(JsonElement json) => new(
        json.GetString("event"), json.GetString("room_id"), json.GetString("uid"), json.GetString("host_uid"),
        json.GetString("reason"))
    {
        Content = json.GetString("content"),
        Summary = RoomSummary.Read(json.Get("summary")),
        Ts = json.GetLong("ts"),
    };

    public byte[] ToFrame() => new JsonObject
    {
        ["event"] = Event,
        ["room_id"] = RoomId,
        ["uid"] = Uid,
        ["host_uid"] = HostUid,
        ["reason"] = Reason,
        ["ts"] = Wire.Timestamp,
    }.ToFrame(MsgType.ControlEvent);
}

/// <param name="Code">One of <see cref="ServerError"/>.</param>
/// <param name="RequestId">Empty when the error belongs to no request.</param>
public sealed record ServerErrorFrame(string Code, string Msg, string RequestId = "", long Ts = 0)
{
    public static ServerErrorFrame Read(JsonElement json) =>
        new(json.GetString("code"), json.GetString("msg"), json.GetString("request_id"), json.GetLong("ts"));

    public byte[] ToFrame()
    {
        var json = new JsonObject { ["code"] = Code, ["msg"] = Msg, ["ts"] = Wire.Timestamp };
        if (RequestId != "") json["request_id"] = RequestId;
        return json.ToFrame(MsgType.Error);
    }
}
