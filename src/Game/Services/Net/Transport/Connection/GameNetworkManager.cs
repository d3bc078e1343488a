using Engine.Time;

namespace Thornveil.Network;

/// <summary><c>Connected</c> is open but not yet authenticated; <c>Reconnecting</c> waits for the next attempt.</summary>
public enum NetState { Disconnected, Connecting, Connected, Authenticated, Reconnecting }

/// <summary>The one connection to the relay. After a drop it tries again by itself, at growing intervals, for a while.</summary>
public sealed class GameNetworkManager
{
    public const float HeartbeatInterval = 15, ReconnectBaseDelay = 2, ReconnectWindowSeconds = 30;

    static readonly byte[] Heartbeat = PacketCodec.BuildFrame(MsgType.HeartbeatRequest);

    IRelaySocket? socket;
    Task closing = Task.CompletedTask;
    int reconnectCount;
    double nextHeartbeat, nextAttempt;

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
            OnStateChanged?.Invoke(value);
        }
    }

    public MessageDispatcher Dispatcher { get; }

    public Uri? ServerUrl { get; private set; }

    public bool IsOpen => State is NetState.Connected or NetState.Authenticated;

    /// <summary>Whoever sends much at once should pause while this is large.</summary>
    public long QueuedBytes => socket?.QueuedBytes ?? 0;

    /// <summary>Tests and scenarios put sockets of their own here.</summary>
    public Func<Uri, IRelaySocket> OpenSocket { get; set; } = url => new RelaySocket(url);

    public void Connect(Uri url)
    {
        if (State != NetState.Disconnected) return;
        ServerUrl = url;
        CloseReconnectWindow();
        Attempt();
    }

    public void Disconnect()
    {
        DropSocket();
        State = NetState.Disconnected;
        Dispatcher.FailPendingRequests();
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
        if (!IsOpen) return;
        Trace(frame);
        socket?.Send(frame);
    }

    public void OnAuthSuccess()
    {
        CloseReconnectWindow();
        nextHeartbeat = Clock.Real + HeartbeatInterval;
        State = NetState.Authenticated;
    }

    /// <summary>A player who comes back to the window should not sit out a long wait.</summary>
    public void HurryReconnect()
    {
        if (State != NetState.Reconnecting) return;
        reconnectCount = 0;
        PlanReconnect();
    }

    /// <summary>Once a frame. All events of the connection and of its dispatcher are raised in here.</summary>
    public void Update()
    {
        while (socket?.TakeEvent() is { } next) Handle(next);

        if (State == NetState.Reconnecting && Clock.Real >= nextAttempt) Attempt();
        if (!IsOpen || Clock.Real < nextHeartbeat) return;
        nextHeartbeat = Clock.Real + HeartbeatInterval;
        Send(Heartbeat);
    }

    /// <summary>Lists of rooms only: other frames are many, or hold a secret.</summary>
    [System.Diagnostics.Conditional("VERBOSE")]
    static void Trace(ReadOnlySpan<byte> frame)
    {
        if (!PacketCodec.TryParse(frame, out var type, out var body)) return;
        if (type is MsgType.RoomListRequest or MsgType.RoomListReply or MsgType.RoomListPush)
            Debug.Log($"[Network] 解读={type}({(byte)type}) body={body.Length} JSON={System.Text.Encoding.UTF8.GetString(body)}");
    }

    void Lose(string? error)
    {
        if (error is not null)
        {
            Debug.LogWarning($"[Network] WebSocket 错误 {error}");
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
                nextHeartbeat = Clock.Real + HeartbeatInterval;
                State = NetState.Connected;
                OnConnected?.Invoke();
                break;
            case SocketEvent.Received(var frame):
                Trace(frame);
                Dispatcher.Dispatch(frame);
                break;
            case SocketEvent.Closed(var error):
                Lose(error);
                break;
        }
    }

    void Attempt()
    {
        socket = OpenSocket(ServerUrl!);
        State = NetState.Connecting;
    }

    /// <summary>The waits are 2, 4, 8 and 16 s, each cut to what is left of the window.</summary>
    void PlanReconnect()
    {
        reconnectDeadline ??= Clock.Real + ReconnectWindowSeconds;
        if (Clock.Real >= reconnectDeadline)
        {
            Debug.LogWarning($"[Network] 已超过 {ReconnectWindowSeconds:F0} 秒重连窗口，停止重连");
            State = NetState.Disconnected;
            return;
        }

        nextAttempt = Math.Min(Clock.Real + ReconnectBaseDelay * Math.Pow(2, reconnectCount++), reconnectDeadline.Value);
        State = NetState.Reconnecting;
    }

    void CloseReconnectWindow()
    {
        reconnectCount = 0;
        reconnectDeadline = null;
    }

    void DropSocket()
    {
        closing = socket?.CloseAsync() ?? closing;
        socket = null;
    }
}
