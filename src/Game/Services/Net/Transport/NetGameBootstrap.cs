namespace Thornveil.Network;

/// <summary>Lets the world run once it is ready, starts the game layer if it is a room's, and pauses a room in trouble.</summary>
public static class NetGameBootstrap
{
    static NetGameBootstrap() => ThornveilNetworkSession.Instance.OnSessionStateChanged += state =>
    {
        if (state == SessionState.InRoom) TryStartGameNetworkLayer();
        else if (NetGameManager.Instance is not null) StopGameNetworkLayer();
    };

    public static bool WorldPlayReady { get; private set; }

    public static bool IsRoomSimulationPaused { get; private set; }

    public static void NotifyWorldPlayReady()
    {
        WorldPlayReady = true;
        GameplayPause.ForceClear();
        Pause(IsRoomSimulationPaused && NetGameManager.IsInOnlineRoom());
        TryStartGameNetworkLayer();
    }

    public static void TryStartGameNetworkLayer()
    {
        if (WorldPlayReady && NetGameManager.IsInOnlineRoom()) NetGameManager.Instance ??= new();
    }

    public static void StopGameNetworkLayer() =>
        (IsRoomSimulationPaused, WorldPlayReady, NetGameManager.Instance) = (false, false, null);

    /// <summary>A guest who is still receiving the world must keep running, or it would never arrive.</summary>
    public static bool CanPauseRoomSimulationNow() =>
        NetGameManager.Instance is not { HasWorld: false };

    public static void SetRoomSimulationPaused(bool paused)
    {
        if (paused && !CanPauseRoomSimulationNow()) IsRoomSimulationPaused = false;
        else Pause(paused);
    }

    static void Pause(bool paused)
    {
        IsRoomSimulationPaused = paused;
        World.Default?.GetSystem<SimulationGroup>().Enabled = !paused && !GameplayPause.IsActive;
    }
}
