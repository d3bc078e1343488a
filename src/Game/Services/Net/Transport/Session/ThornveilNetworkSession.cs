using Engine.Hosting;

namespace Thornveil.Network;

public enum SessionState { Idle, Connecting, InLobby, InRoom }

/// <summary>Where the player stands online. Every question of authority ends at <see cref="Role"/>.</summary>
public sealed partial class ThornveilNetworkSession : CSharpSingle<ThornveilNetworkSession>
{
    (string Secret, string Channel, int VersionCode) credentials;
    bool isLinkedToFrames;

    /// <summary>Since <see cref="StartConnect"/>; every later authentication follows a drop.</summary>
    bool hasAuthenticated;

    public ThornveilNetworkSession()
    {
        Auth = new(Connection);
        Room = new(Connection);
        RoomList = new(Connection);
        Relay = new(Connection) { Admits = Admits };

        Connection.OnConnected += () => Auth.SendAuth(credentials.Secret, credentials.Channel, credentials.VersionCode);
        Connection.OnDisconnected += HandleDisconnected;
        Auth.OnAccepted += OnAuthDone;
        Auth.OnFailed += message => StopNetworkReconnectAndForceExit("auth_failed", message);
        ListenForTrouble();
    }

    public event Action<SessionState>? OnSessionStateChanged;

    /// <summary>After the session has acted on it.</summary>
    public event Action<AuthCompletedArgs>? OnAuthCompleted;

    // These last as long as the session, so whoever listens to one for a room's time must let go of it again.
    public GameNetworkManager Connection { get; } = new();
    public AuthHandler Auth { get; }
    public RoomHandler Room { get; }
    public RoomListHandler RoomList { get; }
    public RelayHandler Relay { get; }

    public SessionState State { get; private set; }

    /// <summary>It outlasts a dropped connection: a guest who is trying to come back is still only a guest.</summary>
    public NetRole Role { get => NetGameManager.Role; private set => NetGameManager.Role = value; }

    public bool IsHost => Role == NetRole.Hosting;

    /// <summary>The name by which the relay and the other players know this one; empty until the relay has said it.</summary>
    public string LocalUid { get; private set; } = "";

    public long SelectedRoleId { get; private set; }
    public string SelectedRoleName { get; private set; } = "";
    public int SelectedRoleGender { get; private set; }
    public bool HasSelectedRole => SelectedRoleId > 0;

    public void RememberSelectedRole(long roleId, string roleName, int roleGender)
    {
        SelectedRoleId = roleId;
        SelectedRoleName = roleName;
        SelectedRoleGender = roleGender;
    }

    public void StartConnect(Uri serverUrl, string secret, string channel, int versionCode)
    {
        if (State != SessionState.Idle) return;
        LinkToFrames();
        credentials = (secret, channel, versionCode);
        hasAuthenticated = false;
        Enter(SessionState.Connecting);
        Connection.Connect(serverUrl);
    }

    /// <summary>Gives up the room, if there is one, and the connection. The world is left to the caller.</summary>
    public void Disconnect()
    {
        CancelPendingHostRoomCreation("disconnect");
        AbandonRoom("disconnect", resumeSimulation: true);

        // The relay may still let him in after he has gone, and would lead him there when he comes back.
        foreach (string roomId in joinsUnderWay) Room.LeaveRoom(roomId);
        Enter(SessionState.Idle);
        Connection.Disconnect();
        RoomList.Replace([]);
    }

    /// <summary>For tests, which have no relay to put them into a room.</summary>
    internal void SetSessionState(SessionState state, bool isHost = false)
    {
        if (state != SessionState.InRoom) AbandonRoom("test", resumeSimulation: true);
        else Role = isHost ? NetRole.Hosting : NetRole.Joined;
        Enter(state);
    }

    void Enter(SessionState state)
    {
        if (State == state) return;
        State = state;
        OnSessionStateChanged?.Invoke(state);
        if (state == SessionState.InRoom) NetGameBootstrap.TryStartGameNetworkLayer();
        if (state != SessionState.InLobby) return;

        RoomList.RequestRoomList();
        PublishPendingHostRoomWhenWorldReady();
    }

    /// <summary>Not before it is needed: a game that is played alone pays nothing for the network.</summary>
    void LinkToFrames()
    {
        if (isLinkedToFrames) return;
        isLinkedToFrames = true;
        MonoLinker.Instance.AddUpdate(Update);
        App.Quitting += () =>
        {
            if (Role != NetRole.Alone) SendLeave(broadcastHostTerminating: true);
            Connection.ShutDown();
        };
    }

    void Update()
    {
        Connection.Update();
        Auth.Update();
        TickCountdowns();
    }

    void OnAuthDone(AuthCompletedArgs args)
    {
        LocalUid = args.Uid;
        if (args.LatestVersionCode < 1) Debug.LogWarning("[NetworkSession] auth 回包未带有效的 latest_version，跳过版本检查");
        args = Judge(args with { CurrentVersionCode = credentials.VersionCode });
        hasAuthenticated = true;
        switch (args.ResultType)
        {
            case AuthResultType.UpdateRequired:
                Debug.LogWarning($"[NetworkSession] 版本过低 current={args.CurrentVersionCode} latest={args.LatestVersionCode}");
                Disconnect();
                break;
            case AuthResultType.ReconnectSuccess:
                ReturnToRoom(args);
                break;
            default:
                if (Role != NetRole.Alone) ForceExitRoomToMainMenu("reconnect_expired");
                Enter(SessionState.InLobby);
                break;
        }
        OnAuthCompleted?.Invoke(args);
    }

    /// <summary>The relay's answer in the light of what has happened here.</summary>
    AuthCompletedArgs Judge(AuthCompletedArgs args)
    {
        if (args.CurrentVersionCode < args.LatestVersionCode) return args with { ResultType = AuthResultType.UpdateRequired };

        // A room that was given up while the line was down, or whose answer to a join or a creation was lost with it.
        if (args.ResultType == AuthResultType.ReconnectSuccess && hasAuthenticated && args.RoomId != CurrentRoomId)
        {
            Room.LeaveRoom(args.RoomId);
            args = args with { ResultType = AuthResultType.FirstOrNormal };
        }

        // A relay that was restarted knows nothing of the room, not even that it is over.
        bool hasLostRoom = args.ResultType == AuthResultType.FirstOrNormal && Role != NetRole.Alone;
        return hasLostRoom
            ? args with { ResultType = AuthResultType.ReconnectExpired, ReconnectError = ServerError.RoomNotFound }
            : args;
    }

    void HandleDisconnected()
    {
        if (Connection.State == NetState.Disconnected && Role != NetRole.Alone)
        {
            Debug.Log("[NetworkSession] 重连窗口到期仍未恢复，强制退出到主菜单");
            GiveUpAfter(CountdownMode.SelfReconnect);
        }
        else if (Connection.State == NetState.Disconnected || !hasAuthenticated)
            GiveUpServer();
        else
        {
            if (State == SessionState.InRoom) Trouble.Begin(CountdownMode.SelfReconnect);
            Enter(SessionState.Connecting);
        }
    }

    /// <summary>These words stay until they are read: no other place in the game says what to do.</summary>
    void GiveUpServer()
    {
        var address = Connection.ServerUrl;
        ForceExitRoomToMainMenu("net_disconnected");
        Disconnect();
        TipsManager.GetInstance().Alert($"无法连接联机服务器\n{address}\n{Connection.Advice}", null);
    }
}
