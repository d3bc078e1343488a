using System.Text.Json.Nodes;

namespace Thornveil.Network;

/// <summary>The commands for rooms, and what the relay says about the room that the player is in.</summary>
public sealed class RoomHandler
{
    readonly MessageDispatcher dispatcher;

    public RoomHandler(GameNetworkManager manager)
    {
        dispatcher = manager.Dispatcher;
        dispatcher.OnControlEvent += data => ListenersOf(data.Event)?.Invoke(data);
    }

    public event Action<ControlEventData>? OnUserJoined, OnUserLeft, OnUserOnline, OnUserOffline, OnUserKicked;

    public event Action<ControlEventData>? OnKicked, OnRoomPaused, OnRoomResumed, OnRoomDissolved;

    public void CreateRoom(RoomSummary room, string password, Action<ControlReply> onResult)
    {
        var request = new JsonObject
        {
            ["cmd"] = ControlCommand.Create,
            ["room_id"] = room.RoomId,
            ["level_id"] = room.LevelId,
            ["host_name"] = room.HostName,
            ["max_count"] = room.MaxCount,
            ["room_name"] = room.RoomName,
            ["password"] = password,
            ["desc"] = room.Desc,
            ["world_height"] = room.WorldHeight,
            ["world_width"] = room.WorldWidth,
        };
        Debug.Log($"[RoomHandler] 发送创建房间协议 room.create JSON={WithoutPassword(request)}");
        Send("create", request, onResult);
    }

    public void JoinRoom(string roomId, string password, Action<ControlReply> onResult)
    {
        var request = new JsonObject { ["cmd"] = ControlCommand.Join, ["room_id"] = roomId, ["password"] = password };
        Debug.Log($"[RoomHandler] 发送进房间协议 room.join JSON={WithoutPassword(request)}");
        Send("join", request, onResult);
    }

    public void LeaveRoom(string roomId, Action<ControlReply>? onResult = null)
    {
        Debug.Log($"[RoomHandler] 离开房间 roomId={roomId}");
        Send("leave", new() { ["cmd"] = ControlCommand.Leave, ["room_id"] = roomId }, onResult);
    }

    /// <summary>For the host: that guest is out, and stays out.</summary>
    public void Kick(string roomId, string uid)
    {
        Debug.Log($"[RoomHandler] 请出房间 roomId={roomId} uid={uid}");
        Send("kick", new() { ["cmd"] = ControlCommand.Kick, ["room_id"] = roomId, ["target_uid"] = uid }, null);
    }

    static string WithoutPassword(JsonObject request)
    {
        var masked = request.DeepClone();
        masked["password"] = "***";
        return masked.ToJsonString();
    }

    void Send(string prefix, JsonObject request, Action<ControlReply>? onResult) => dispatcher.Request(prefix, request, reply =>
    {
        if (reply.Unreadable is { } why) Debug.LogError($"[RoomHandler] 解析回复异常 {why}");
        onResult?.Invoke(reply);
    });

    Action<ControlEventData>? ListenersOf(string name) => name switch
    {
        ControlEventName.UserJoined => OnUserJoined,
        ControlEventName.UserLeft => OnUserLeft,
        ControlEventName.UserOnline => OnUserOnline,
        ControlEventName.UserOffline => OnUserOffline,
        ControlEventName.UserKicked => OnUserKicked,
        ControlEventName.Kicked => OnKicked,
        ControlEventName.Paused => OnRoomPaused,
        ControlEventName.Resumed => OnRoomResumed,
        ControlEventName.Dissolved => OnRoomDissolved,
        _ => null,
    };
}

/// <summary>Keeps the latest list of rooms.</summary>
public sealed class RoomListHandler
{
    readonly GameNetworkManager manager;

    public RoomListHandler(GameNetworkManager manager)
    {
        this.manager = manager;
        manager.Dispatcher.OnRoomList += list =>
        {
            Debug.Log($"[RoomListHandler] 房间列表更新，共 {list.Rooms.Count} 个房间，cmd={list.Cmd}");
            Replace(list.Rooms);
        };
    }

    public event Action<IReadOnlyList<RoomSummary>>? OnRoomListUpdated;

    public IReadOnlyList<RoomSummary> RoomList { get; private set; } = [];

    public void RequestRoomList()
    {
        Debug.Log("[RoomListHandler] 拉取房间列表");
        manager.Send(PacketCodec.BuildFrame(MsgType.RoomListRequest, "{}"));
    }

    internal void Replace(IReadOnlyList<RoomSummary> rooms)
    {
        RoomList = rooms;
        OnRoomListUpdated?.Invoke(rooms);
    }
}
