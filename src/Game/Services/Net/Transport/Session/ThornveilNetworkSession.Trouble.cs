namespace Thornveil.Network;

// A room in trouble stands still, and ends when the trouble outlasts its countdown.
public sealed partial class ThornveilNetworkSession
{
    public RoomTrouble Trouble { get; } = new();

    public bool IsReconnectWaitActive => Trouble.Current is not null;

    public void NotifyHostOffline() => BeginAsGuest(CountdownMode.HostOfflineReconnect);

    /// <summary>Also for the game layer, to which a fresh copy of the world proves that the host is there.</summary>
    public void NotifyHostOnline() => Trouble.End(CountdownMode.HostOfflineReconnect);

    void ListenForTrouble()
    {
        Trouble.Changed += NetGameBootstrap.PauseOrResume;

        Room.OnRoomPaused += _ => NotifyHostOffline();
        Room.OnRoomResumed += _ =>
        {
            // A host who dropped while he was saving could not say that he stays, and that pause has no end of its own.
            Trouble.End(CountdownMode.HostSaving);
            NotifyHostOnline();
        };
        Room.OnUserOffline += data =>
        {
            if (data.Uid == CurrentHostUid) NotifyHostOffline();
        };
        Room.OnUserOnline += data =>
        {
            if (data.Uid == CurrentHostUid) NotifyHostOnline();
        };
        Room.OnKicked += data =>
        {
            TipsManager.GetInstance().AddTips("你已被请出房间", TipsManager.TipsType.Warning);
            ForceExitRoomToMainMenu($"kicked reason={data.Reason}");
        };
        Room.OnRoomDissolved += data =>
        {
            if (IsHost) ForceExitRoomToMainMenu($"room_dissolved reason={data.Reason}");
            else BeginAsGuest(CountdownMode.HostExited);
        };
        Connection.Dispatcher.OnServerError += error =>
        {
            if (error is { Code: ServerError.RoomNotMember, RequestId: "" }) BeginAsGuest(CountdownMode.HostExited);
        };
        Relay.OnRelayReceived += HandleSessionRelay;
    }

    void HandleSessionRelay(RelayEventPacket packet)
    {
        if (packet.Scope != RelayType.Room || IsHost) return;
        if (packet.Payload[0] == H2R_HostTerminating) BeginAsGuest(CountdownMode.HostExited);
        if (packet.Payload[0] == H2R_HostSaving) BeginAsGuest(CountdownMode.HostSaving);
        if (packet.Payload is [var id, C2H_GameEvent.GameEvent_HostStays, ..] && id == GameEvent)
            Trouble.End(CountdownMode.HostSaving);
    }

    void BeginAsGuest(CountdownMode mode)
    {
        if (Role == NetRole.Joined) Trouble.Begin(mode);
    }

    void TickCountdowns()
    {
        if (Trouble is { HasRunOut: true, Current: { } mode }) GiveUpAfter(mode);
    }

    void GiveUpAfter(CountdownMode mode)
    {
        var (reason, tip) = mode switch
        {
            CountdownMode.HostExited => ("host_terminating", "房主已退出，房间已解散"),
            CountdownMode.HostOfflineReconnect => ("host_reconnect_timeout", "房主未在规定时间内重连，房间已解散"),
            _ => ("net_reconnect_timeout", "重连超时，已退出房间"),
        };
        StopNetworkReconnectAndForceExit(reason, tip);
    }
}
