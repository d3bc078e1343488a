using System.Text.Json;
using System.Text.Json.Nodes;

namespace Thornveil.Relay;

/// <summary>A control request, read whole before anything is changed for it.</summary>
/// <param name="Room">The room that it names or, for a creation, describes.</param>
/// <param name="TargetUid">Whom the host kicks.</param>
sealed record Request(
    Connection From, string Command, string Id, string Secret, string Password, RoomSummary Room, string TargetUid)
{
    public const int MaxBytes = 4096;

    /// <summary>Null when it is too long or malformed.</summary>
    public static Request? Read(Connection from, ReadOnlySpan<byte> body)
    {
        if (body.Length > MaxBytes) return null;
        try
        {
            JsonElement json = ControlJsonUtil.ParseObject(body);
            return new(from, json.GetString("cmd"), json.GetString("request_id"), json.GetString("uid"),
                json.GetString("password"), RoomSummary.Read(json)!, json.GetString("target_uid"));
        }
        catch (Exception e) when (ControlJsonUtil.IsMalformed(e))
        {
            return null;
        }
    }

    public void Answer(JsonObject data) => Reply(0, "ok", data);

    /// <param name="message">For a code that the game has no words for.</param>
    public void Refuse(string code, string? message = null) => Reply(code, message ?? code, null);

    /// <summary>A record would print the secret and the password.</summary>
    public override string ToString() => Command;

    void Reply(JsonNode code, string message, JsonObject? data) => From.Send(new JsonObject
    {
        ["cmd"] = Command,
        ["request_id"] = Id,
        ["code"] = code,
        ["msg"] = message,
        ["ts"] = Wire.Timestamp,
        ["data"] = data,
    }.ToFrame(MsgType.ControlReply));
}
