using System.Text.Json;
using System.Text.Json.Nodes;

namespace Thornveil.Network;

/// <summary>Reads each frame that arrives, gives replies to those who asked, and raises an event for all the rest.</summary>
public sealed class MessageDispatcher(GameNetworkManager manager)
{
    const int BytesInWarning = 16;

    readonly Dictionary<string, Action<ControlReply>> pendingCallbacks = [];
    readonly UidCache uids = new();
    long lastRequestTime;

    /// <summary>Every reply, even one that nobody waits for.</summary>
    public event Action<JsonElement>? OnControlReply;

    public event Action<ControlEventData>? OnControlEvent;

    /// <summary>Asked for or pushed.</summary>
    public event Action<RoomListData>? OnRoomList;

    public event Action<RelayEventPacket>? OnRelayEvent;
    public event Action<ServerErrorFrame>? OnServerError;

    /// <summary>The callback runs exactly once: with a failure if the connection is gone first.</summary>
    public void Request(string idPrefix, JsonObject request, Action<ControlReply> onReply)
    {
        if (!manager.IsOpen)
        {
            onReply(ControlReply.ConnectionLost);
            return;
        }

        lastRequestTime = Math.Max(Wire.Timestamp, lastRequestTime + 1);
        string id = $"{idPrefix}_{lastRequestTime}";
        request["request_id"] = id;
        pendingCallbacks.Add(id, onReply);
        manager.Send(request.ToFrame(MsgType.ControlRequest));
    }

    public void Dispatch(byte[] frame)
    {
        if (!PacketCodec.TryParse(frame, out var type, out _))
        {
            Debug.LogWarning($"[Dispatcher] 收到非法帧，{FaultOf(frame)}");
            return;
        }

        try
        {
            Route(type, new(frame, PacketCodec.HEADER_LEN, frame.Length - PacketCodec.HEADER_LEN));
        }
        catch (Exception e)
        {
            // A bad frame, or a listener that chokes on it, must not cost the frames behind it.
            Debug.LogError(FailureOf(type, isEmpty: frame.Length == PacketCodec.HEADER_LEN)
                + NetworkInboundFrameDebugSummary.Build(frame), e);
        }
    }

    internal void FailPendingRequests()
    {
        foreach (string id in pendingCallbacks.Keys.ToArray())
            if (pendingCallbacks.Remove(id, out var onReply)) onReply(ControlReply.ConnectionLost);
    }

    static string FaultOf(byte[] frame)
    {
        if (PacketCodec.ParseHeader(frame) is not null) return NetworkInboundFrameDebugSummary.Build(frame);
        string beginning = BitConverter.ToString(frame[..Math.Min(frame.Length, BytesInWarning)]);
        return $"魔术字校验失败，前16字节={(frame is [] ? "(empty)" : beginning)}";
    }

    static string FailureOf(MsgType type, bool isEmpty) => type switch
    {
        MsgType.RelayEvent => "[Dispatcher] 解析 relay_event 失败 ",
        MsgType.ControlReply => "[Dispatcher] 解析 control_reply request_id 失败 ",
        MsgType.ControlEvent => isEmpty ? "[Dispatcher] control_event 解析为空 " : "[Dispatcher] 解析 control_event 失败 ",
        MsgType.Error or MsgType.ServerError => isEmpty ? "[Dispatcher] error 帧解析为空 " : "[Dispatcher] 解析 error 帧失败 ",
        _ => isEmpty ? "[Dispatcher] room_list 解析为空 " : "[Dispatcher] 解析 room_list 失败 ",
    };

    void Route(MsgType type, ArraySegment<byte> body)
    {
        switch (type)
        {
            case MsgType.RelayEvent:
                OnRelayEvent?.Invoke(RelayEventPacket.Parse(body, uids));
                break;
            case MsgType.ControlReply:
                var reply = ControlJsonUtil.ParseObject(body);
                Complete(reply);
                OnControlReply?.Invoke(reply);
                break;
            case MsgType.ControlEvent:
                OnControlEvent?.Invoke(ControlEventData.Read(ControlJsonUtil.ParseObject(body)));
                break;
            case MsgType.RoomListReply or MsgType.RoomListPush:
                OnRoomList?.Invoke(RoomListData.Read(ControlJsonUtil.ParseObject(body)));
                break;
            case MsgType.Error or MsgType.ServerError:
                HandleError(type, ControlJsonUtil.ParseObject(body));
                break;
            case not MsgType.HeartbeatReply:
                Debug.LogWarning($"[Dispatcher] 未知 msg_type={(byte)type}，已忽略");
                break;
        }
    }

    void HandleError(MsgType type, JsonElement json)
    {
        var error = ServerErrorFrame.Read(json);
        string line = $"[Dispatcher] 服务器错误 code={error.Code} msg={error.Msg} reqId={error.RequestId} ts={error.Ts}";
        if (type == MsgType.ServerError) Debug.LogError(line);
        else Debug.LogWarning(line);

        Complete(json);
        OnServerError?.Invoke(error);
    }

    void Complete(JsonElement reply)
    {
        if (pendingCallbacks.Remove(reply.GetString("request_id"), out var onReply)) onReply(ControlReply.Read(reply));
    }
}
