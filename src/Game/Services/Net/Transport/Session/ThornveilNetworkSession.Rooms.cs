namespace Thornveil.Network;

// The ways into a room and out of it.
public sealed partial class ThornveilNetworkSession
{
    /// <summary>The two game messages that the session sends and reads itself. Each is its id alone.</summary>
    public const byte H2R_HostTerminating = 92, H2R_HostSaving = 96;

    /// <summary>The id of the game event that takes <see cref="H2R_HostSaving"/> back, heard even without a world.</summary>
    static readonly byte GameEvent = Catalogue.MarkOf<H2R_GameEvent>().Head[0];

    /// <summary>The rooms that he has asked to join, until the relay answers.</summary>
    readonly List<string> joinsUnderWay = [];

    /// <summary>A creation or a join has succeeded.</summary>
    public event Action<RoomSummary>? OnRoomEntered;

    /// <summary>The connection is back and the room has kept this player's place. He may have missed anything.</summary>
    public event Action? OnRoomRejoined;

    /// <summary>In whatever way; with the room's id.</summary>
    public event Action<string>? OnRoomLeft;

    /// <summary>Empty outside a room.</summary>
    public string CurrentRoomId { get; private set; } = "";

    /// <summary>Known whenever the room is, even after a restart of the game.</summary>
    public string CurrentHostUid { get; private set; } = "";

    /// <summary>The unit id that the host last gave this player in this room; 0 for none.</summary>
    public uint LastRelayPlayerUnitId { get; set; }

    public void JoinRoom(string roomId, string password, Action<ControlReply> onResult)
    {
        joinsUnderWay.Add(roomId);
        Room.JoinRoom(roomId, password, reply =>
        {
            joinsUnderWay.Remove(roomId);
            if (reply.Success) EnterRoom(reply.Summary ?? new() { RoomId = roomId }, NetRole.Joined);
            onResult(reply);
        });
    }

    /// <summary>The room is left when the relay has answered, whatever it says, or when it no longer can.</summary>
    public void LeaveRoom(Action<ControlReply>? onResult = null, bool broadcastHostTerminating = true)
    {
        if (Role == NetRole.Alone) return;
        string roomId = CurrentRoomId;
        SendLeave(broadcastHostTerminating, reply =>
        {
            if (CurrentRoomId == roomId) ExitRoom("leave_self", resumeSimulation: true);
            onResult?.Invoke(reply);
        });
    }

    /// <summary>Leaves at once, without waiting for the relay.</summary>
    public void AbandonRoom(string reason, bool resumeSimulation = false)
    {
        if (Role == NetRole.Alone) return;
        SendLeave(broadcastHostTerminating: true);
        ExitRoom(reason, resumeSimulation);
    }

    /// <summary>Out of the room and its world, be that loaded or still loading.</summary>
    public void ForceExitRoomToMainMenu(string reason)
    {
        if (Role == NetRole.Alone && !HasPendingHostRoomCreation) return;
        CancelPendingHostRoomCreation(reason);
        AbandonRoom(reason);
        NetGameBootstrap.ReturnToMainMenuFromDissolvedRoom();
    }

    public void StopNetworkReconnectAndForceExit(string reason, string tips)
    {
        TipsManager.GetInstance().AddTips(tips, TipsManager.TipsType.Warning);
        ForceExitRoomToMainMenu(reason);
        Disconnect();
    }

    /// <summary>The host is about to save and go: his guests stop playing until he has.</summary>
    public void BroadcastHostSaving()
    {
        if (IsHost && State == SessionState.InRoom) Relay.SendToRoom([H2R_HostSaving]);
    }

    /// <summary>The save has failed, and he may stay: his guests play on.</summary>
    public void CallOffHostSaving()
    {
        if (IsHost && State == SessionState.InRoom)
            NetGameBootstrap.Room?.SendToRoom(new H2R_GameEvent(C2H_GameEvent.GameEvent_HostStays, EventState: 0, EventTime: 0));
    }

    void SendLeave(bool broadcastHostTerminating, Action<ControlReply>? onResult = null)
    {
        if (broadcastHostTerminating && IsHost && State == SessionState.InRoom)
        {
            Relay.SendToRoom([H2R_HostTerminating]);
            Debug.Log("[NetGameManager] 房主退出，已广播 H2R_HostTerminating");
        }

        Room.LeaveRoom(CurrentRoomId, onResult);
        Debug.Log(IsHost
            ? "[NetGameManager] 房主退出，已向服务端发送 room.leave 解散房间"
            : "[NetGameManager] 客户端退出，已向服务端发送 room.leave");
    }

    void EnterRoom(RoomSummary room, NetRole role)
    {
        CurrentRoomId = room.RoomId;
        CurrentHostUid = role == NetRole.Hosting ? LocalUid : room.HostUid;
        Role = role;
        LastRelayPlayerUnitId = 0;
        senders.Clear();
        Relay.StartAfresh();
        Enter(SessionState.InRoom);
        OnRoomEntered?.Invoke(room);
    }

    void ReturnToRoom(AuthCompletedArgs args)
    {
        // The game was restarted meanwhile, and knows the room only from this answer.
        if (Role == NetRole.Alone)
        {
            EnterRoom((args.Summary ?? new()) with { RoomId = args.RoomId }, args.IsHost ? NetRole.Hosting : NetRole.Joined);
            return;
        }

        Enter(SessionState.InRoom);

        // The order to put a guest out may have been lost with the line.
        foreach (var (uid, bucket) in senders)
            if (bucket is null) Room.Kick(CurrentRoomId, uid);

        // A host who has stayed may have said so while this player was away.
        Trouble.End(CountdownMode.HostSaving);
        Trouble.End(CountdownMode.SelfReconnect);
        OnRoomRejoined?.Invoke();
    }

    /// <summary>The end of every way out of a room.</summary>
    void ExitRoom(string reason, bool resumeSimulation)
    {
        if (Role == NetRole.Alone) return;
        Debug.Log($"[NetworkSession] 退出房间 roomId={CurrentRoomId} reason={reason}");
        Trouble.Clear();
        NetGameBootstrap.SetRoomSimulationPaused(!resumeSimulation);
        NetGameBootstrap.StopGameNetworkLayer();
        MultiplayerWorldEnterHelper.ClearMapBootstrapMode();
        Relay.StartAfresh();

        string roomId = CurrentRoomId;
        CurrentRoomId = "";
        CurrentHostUid = "";
        Role = NetRole.Alone;
        LastRelayPlayerUnitId = 0;
        if (State == SessionState.InRoom) Enter(SessionState.InLobby);
        OnRoomLeft?.Invoke(roomId);
    }
}
