using System.Collections;
using Engine.Scene;
using ThornveilWorldSystem;

namespace Thornveil.Network;

/// <summary>
/// Lets the world run once it is ready, starts the game layer if it is a room's, pauses a room in trouble, and leads out of
/// one that has ended.
/// </summary>
[ResetWithGame(nameof(StopGameNetworkLayer))]
public static class NetGameBootstrap
{
    /// <summary>By then a tile that was placed stands, and a pile that was thrown lies in the world.</summary>
    const int FramesUntilBuilt = 4;

    /// <summary>For somebody's last save.</summary>
    static bool isPausedToLeave;

    public static bool WorldPlayReady { get; private set; }

    /// <summary>For a last save, or because the room is in trouble. Neither ends the other's pause.</summary>
    public static bool IsRoomSimulationPaused { get; private set; }

    /// <summary>Null outside a room.</summary>
    public static RoomGame? Room { get; private set; }

    static ThornveilNetworkSession Session => ThornveilNetworkSession.Instance;

    /// <summary>A world that is played alone ends the visit to the lobby, and a connection that is still on its way.</summary>
    public static void GoOfflineUnlessInARoom()
    {
        if (Session is not { State: not SessionState.Idle, Role: NetRole.Alone, HasPendingHostRoomCreation: false }) return;

        // First, or the end of the session would lead from them to the main menu.
        OnlineViews.HideRoomPanels();
        Session.Disconnect();
    }

    public static void NotifyWorldPlayReady()
    {
        // A host who has gone on to the next world has left his room behind.
        GoOfflineUnlessInARoom();

        WorldPlayReady = true;
        GameplayPause.ForceClear();
        Session.PublishPendingHostRoomWhenWorldReady();
        TryStartGameNetworkLayer();
        SetRoomSimulationPaused(false);
    }

    /// <summary>No room outlives its world, however that is left.</summary>
    public static void NotifyWorldLeft()
    {
        Session.CancelPendingHostRoomCreation("world_left");
        Session.AbandonRoom("world_left");
        MultiplayerWorldEnterHelper.ClearMapBootstrapMode();
        StopGameNetworkLayer();
    }

    public static void TryStartGameNetworkLayer()
    {
        if (!WorldPlayReady || Session.Role == NetRole.Alone || NetGameManager.Instance is not null) return;
        NetGameManager.Instance = new();
        Room = new(Session, NetGameManager.Instance);
        Session.Relay.FlushDeferredRelayPackets();
    }

    public static void StopGameNetworkLayer()
    {
        IsRoomSimulationPaused = isPausedToLeave = false;
        WorldPlayReady = false;
        Room?.Dispose();
        Room = null;
        NetGameManager.Instance = null;
    }

    /// <summary>A guest who is still entering must keep running. One who only gets the world anew need not.</summary>
    public static bool CanPauseRoomSimulationNow() => NetGameManager.Instance is not { HasWorld: false } || QuickStart.IsPlaying;

    /// <summary>Begins or ends the pause for a last save. A room in trouble stands still all the same.</summary>
    public static void SetRoomSimulationPaused(bool paused)
    {
        isPausedToLeave = paused && WorldPlayReady;
        PauseOrResume();
    }

    internal static void PauseOrResume()
    {
        // Until then the simulation belongs to the loading, which must not find it switched on.
        if (!WorldPlayReady) return;
        IsRoomSimulationPaused = (isPausedToLeave || Session.IsReconnectWaitActive) && CanPauseRoomSimulationNow();
        World.Default?.GetSystem<SimulationGroup>().Enabled = !IsRoomSimulationPaused && !GameplayPause.IsActive;
    }

    /// <summary>An item that is on its way while one side saves would be in both saves, or in neither.</summary>
    public static IEnumerator SettleBeforeLeaving()
    {
        if (Room is not { } room) yield break;

        // What he loses by dying is on its way too, even if he is still falling.
        World.Default!.GetSystem<ThornveilSaveSystem>().BuryTheDead();

        // The guests stand still, while the host's world goes on to take in what they have sent.
        if (Session.IsHost) Session.BroadcastHostSaving();
        else SetRoomSimulationPaused(true);
        yield return Wait.Until(room.Subject<Dealings>().Settle());
        for (int frame = 0; frame < FramesUntilBuilt; frame++) yield return null;
    }

    /// <summary>The last save has failed, and all play on.</summary>
    public static void CallOffLeaving()
    {
        SetRoomSimulationPaused(false);
        Session.CallOffHostSaving();
    }

    /// <summary>
    /// Nobody chose this moment, so what he has built and found is saved on the way out. If that fails, the world stands still
    /// until he has made room on his disk, or gives it up.
    /// </summary>
    public static void ReturnToMainMenuFromDissolvedRoom()
    {
        if (Main.TrySaveNow()) Leave();
        else TipsManager.GetInstance().Alert("存档没有成功。\n仍要返回主菜单吗？", "返回", "再试一次", (_, isLeaving, _) =>
        {
            if (isLeaving) Leave();
            else MonoLinker.Instance.StartRoutine(TryAgain());
        }, disableBgClickClose: true);

        // Another question may have taken the place of this one. It is answered first, or the two would replace each other.
        static IEnumerator TryAgain()
        {
            yield return Wait.Until(() => Facade.Instance.ViewCore.GetActiveView(ViewName.PanelAlert) is null);
            if (WorldCtrl.Instance.IsWorldReady) ReturnToMainMenuFromDissolvedRoom();
        }

        static void Leave() => Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.DESTROY_WORLD);
    }

    /// <summary>From a world that has not become a room's after all.</summary>
    public static void ReturnToLobby()
    {
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.DESTROY_WORLD);
        OpenLobbyAtTheTitle();
    }

    public static void ReturnToLobbyAfterRoomPublishFailed()
    {
        ReturnToLobby();
        Debug.Log("[NetGameBootstrap] 房间发布失败，已销毁世界并返回联机大厅");
    }

    /// <summary>At once, or when the world that is being left has given way to the title.</summary>
    public static void OpenLobbyAtTheTitle()
    {
        MonoLinker.Instance.StartRoutine(Steps());

        static IEnumerator Steps()
        {
            if (!Facade.Instance.HasProxies) yield return Wait.Until(() => Facade.Instance.HasProxies);
            if (Session.State == SessionState.InLobby) OnlineViews.OpenLobbyPanel();
        }
    }
}
