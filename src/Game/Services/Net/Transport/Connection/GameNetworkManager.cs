using Engine.Time;

namespace Thornveil.Network;

/// <summary><c>Connected</c> is open but not yet authenticated; <c>Reconnecting</c> waits for the next attempt.</summary>
public enum NetState { Disconnected, Connecting, Connected, Authenticated, Reconnecting }

/// <summary>The one connection to the relay. After a drop it tries again by itself for a while.</summary>
public sealed class GameNetworkManager
{
    /// <summary>The shorter the interval, the later a line may return and still find the room.</summary>
    public const float HeartbeatInterval = 15, ReconnectInterval = 1, ReconnectWindowSeconds = 30;

    /// <summary>
    /// A frame's share of what arrives, in bytes as they are once unpacked. The rest keeps its order and waits, so that neither
    /// a flood nor what has piled up during a long frame makes the next one long. A world that is being copied needs 360 kB.
    /// </summary>
    public const int MaxWorkAFrame = 512 << 10;

    /// <summary>Just looking at a frame costs this much, even if it is dropped.</summary>
    const int MinWork = 64;

    static readonly byte[] Heartbeat = PacketCodec.BuildFrame(MsgType.HeartbeatRequest);

    IRelaySocket? socket;
    Task closing = Task.CompletedTask;
    int reconnectCount;

    /// <summary>Counts the attempts, to tell their lines in the log apart.</summary>
    int connectionId;

    double nextHeartbeat, nextAttempt;

    int workDone;

    /// <summary>Null while no window is open. Only an authentication closes it; a socket that merely opens does not.</summary>
    double? reconnectDeadline;

    public GameNetworkManager() => Dispatcher = new(this);

    public event Action? OnConnected;

    /// <summary>An attempt has failed or the connection is lost. <see cref="Disconnect"/> does not raise it.</summary>
    public event Action? OnDisconnected;

    public event Action<NetState>? OnStateChanged;

    /// <summary>Why the connection ends, just before it does.</summary>
    public event Action<string>? OnNetworkError;

    public NetState State
    {
        get;
        private set
        {
            if (field == value) return;
            field = value;
            Debug.Log($"[Network] 状态变更 → {value}");
            OnStateChanged?.Invoke(value);
        }
    }

    public MessageDispatcher Dispatcher { get; }

    public Uri? ServerUrl { get; private set; }

    /// <summary>Why the last connection ended or never began, and what helps, for the player.</summary>
    public string Advice { get; private set; } = "";

    public bool IsOpen => State is NetState.Connected or NetState.Authenticated;

    public bool IsAuthenticated => State == NetState.Authenticated;

    public bool IsReconnectPending => State == NetState.Reconnecting;

    /// <summary>Whoever sends much at once should pause while this is large.</summary>
    public long QueuedBytes => socket?.QueuedBytes ?? 0;

    /// <summary>Tests and scenarios put sockets of their own here.</summary>
    public Func<Uri, IRelaySocket> OpenSocket { get; set; } = url => new RelaySocket(url);

    public void Connect(Uri url)
    {
        if (State != NetState.Disconnected)
        {
            Debug.Log($"[Network] Connect 被忽略，当前状态={State} url={ServerUrl} 请求url={url}");
            return;
        }

        ServerUrl = url;
        CloseReconnectWindow();
        Attempt();
    }

    public void Disconnect()
    {
        Debug.Log($"[Network] 用户主动 Disconnect，当前状态={State}");
        DropSocket();
        State = NetState.Disconnected;
        Dispatcher.FailPendingRequests();
    }

    /// <summary>As if the line had dropped at this moment: what is still queued never arrives.</summary>
    public void Cut()
    {
        if (!IsOpen) return;
        socket!.Abort();
        Lose("cut");
    }

    /// <summary>For the end of the program: nobody is told, and the last frames get up to a second to go out.</summary>
    public void ShutDown()
    {
        DropSocket();
        closing.Wait();
    }

    /// <summary>Without an open socket the frame is dropped; nothing is kept for later.</summary>
    public void Send(ReadOnlySpan<byte> frame)
    {
        if (!IsOpen)
        {
            Debug.Log($"[Network] Send 被忽略，当前 ws 状态={State}");
            return;
        }

        Trace(frame);
        socket?.Send(frame);
    }

    public void OnAuthSuccess()
    {
        CloseReconnectWindow();
        nextHeartbeat = Clock.Real + HeartbeatInterval;
        State = NetState.Authenticated;
    }

    /// <summary>For whoever does more with a frame than look at it.</summary>
    public void CountWork(int bytes) => workDone += bytes;

    /// <summary>Once a frame. All that arrives is announced inside this call.</summary>
    public void Update()
    {
        for (workDone = 0; workDone < MaxWorkAFrame && socket?.TakeEvent() is { } next; workDone += MinWork) Handle(next);

        if (IsReconnectPending && Clock.Real >= nextAttempt) Attempt();
        if (!IsOpen || Clock.Real < nextHeartbeat) return;
        nextHeartbeat = Clock.Real + HeartbeatInterval;
        Send(Heartbeat);
    }

    /// <summary>Lists of rooms only: there are too many other frames.</summary>
    [System.Diagnostics.Conditional("VERBOSE")]
    static void Trace(ReadOnlySpan<byte> frame)
    {
        if (PacketCodec.ParseHeader(frame)?.MsgType is MsgType.RoomListRequest or MsgType.RoomListReply or MsgType.RoomListPush)
            Debug.Log($"[Network] 解读={NetworkInboundFrameDebugSummary.Build(frame)}");
    }

    void Lose(string? error)
    {
        if (error is not null)
        {
            Debug.LogWarning($"[Network] WebSocket 错误（主线程）connId={connectionId} {error}");
            OnNetworkError?.Invoke(error);
        }
        DropSocket();
        PlanReconnect();
        OnDisconnected?.Invoke();
        Dispatcher.FailPendingRequests();
    }

    void Handle(SocketEvent next)
    {
        switch (next)
        {
            case SocketEvent.Opened:
                Debug.Log($"[Network] ====== WebSocket 连接建立（主线程） connId={connectionId} ======");
                nextHeartbeat = Clock.Real + HeartbeatInterval;
                State = NetState.Connected;
                OnConnected?.Invoke();
                break;
            case SocketEvent.Received(var frame):
                Trace(frame);
                Dispatcher.Dispatch(frame);
                break;
            case SocketEvent.Closed(var error, var advice):
                Advice = advice;
                Lose(error);
                break;
        }
    }

    void Attempt()
    {
        connectionId++;
        Debug.Log($"[Network] DoConnect connId={connectionId} → {ServerUrl}");
        socket = OpenSocket(ServerUrl!);
        State = NetState.Connecting;
    }

    void PlanReconnect()
    {
        reconnectDeadline ??= Clock.Real + ReconnectWindowSeconds;
        if (Clock.Real >= reconnectDeadline)
        {
            Debug.LogWarning($"[Network] 已超过 {ReconnectWindowSeconds:F0} 秒重连窗口，停止重连");
            State = NetState.Disconnected;
            return;
        }

        nextAttempt = Math.Min(Clock.Real + ReconnectInterval, reconnectDeadline.Value);
        Debug.Log($"[Network] 第 {++reconnectCount} 次重连，等待 {nextAttempt - Clock.Real:F1}s ...");
        State = NetState.Reconnecting;
    }

    void CloseReconnectWindow()
    {
        reconnectCount = 0;
        reconnectDeadline = null;
    }

    void DropSocket()
    {
        if (socket is null) return;
        Debug.Log($"[Network] CloseWebSocket 主动关闭 connId={connectionId} state={State}");
        closing = socket.CloseAsync();
        socket = null;
    }
}
