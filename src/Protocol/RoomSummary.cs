using System.Text.Json;
using System.Text.Json.Nodes;

namespace Thornveil.Network;

/// <summary>All that anybody may know of a room.</summary>
public sealed record RoomSummary
{
    /// <summary>The name of the world's difficulty.</summary>
    public string LevelId { get; init; } = "";

    public string RoomId { get; init; } = "";
    public string HostUid { get; init; } = "";
    public string HostName { get; init; } = "";

    /// <summary>With the host, and with those who have dropped and may yet return.</summary>
    public int OnlineCount { get; init; }

    public int MaxCount { get; init; }
    public string RoomName { get; init; } = "";
    public string Desc { get; init; } = "";
    public bool HasPassword { get; init; }
    public int? WorldHeight { get; init; }
    public int? WorldWidth { get; init; }

    public bool IsFull => OnlineCount >= MaxCount;

    public bool HasWorldGridDimensions => WorldHeight > 0 && WorldWidth > 0;

    public static RoomSummary? Read(JsonElement? room) => room is not { ValueKind: JsonValueKind.Object } json ? null : new()
    {
        LevelId = json.GetString("level_id"),
        RoomId = json.GetString("room_id"),
        HostUid = json.GetString("host_uid"),
        HostName = json.GetString("host_name"),
        OnlineCount = json.GetInt("online_count"),
        MaxCount = json.GetInt("max_count"),
        RoomName = json.GetString("room_name"),
        Desc = json.GetString("desc"),
        HasPassword = json.GetBool("has_password"),
        WorldHeight = json.GetNullableInt("world_height"),
        WorldWidth = json.GetNullableInt("world_width"),
    };

    public JsonObject ToJson() => new()
    {
        ["level_id"] = LevelId,
        ["room_id"] = RoomId,
        ["host_uid"] = HostUid,
        ["host_name"] = HostName,
        ["online_count"] = OnlineCount,
        ["max_count"] = MaxCount,
        ["room_name"] = RoomName,
        ["desc"] = Desc,
        ["has_password"] = HasPassword,
        ["world_height"] = WorldHeight,
        ["world_width"] = WorldWidth,
    };
}

public sealed record RoomListData(string Cmd, IReadOnlyList<RoomSummary> Rooms, int Total, long Ts)
{
    public static RoomListData Read(JsonElement json)
    {
        RoomSummary[] rooms = json.Get("rooms") is { ValueKind: JsonValueKind.Array } listed
            ? [.. listed.EnumerateArray().Select(room => RoomSummary.Read(room)).OfType<RoomSummary>()]
            : [];
        return new(json.GetString("cmd"), rooms, json.GetInt("total", rooms.Length), json.GetLong("ts"));
    }

    public static JsonObject ToJson(IReadOnlyList<RoomSummary> rooms) => new()
    {
        ["cmd"] = "room.list",
        ["rooms"] = new JsonArray([.. rooms.Select(room => room.ToJson())]),
        ["total"] = rooms.Count,
        ["ts"] = Wire.Timestamp,
    };
}
