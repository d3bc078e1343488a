using Engine.Time;
using Thornveil.Network;

namespace Thornveil;

/// <summary>Stops a solo game while a menu covers it. A room goes on: its time is the host's.</summary>
[ResetWithGame(nameof(ForceClear))]
public static class GameplayPause
{
    /// <summary>A game that ran no faster than this would still seem to be paused, so it resumes at full speed.</summary>
    internal const float SlowestTimeScale = 0.01f;

    static float timeScaleBeforePause;

    public static bool IsActive { get => InputManager.IsPaused; private set => InputManager.IsPaused = value; }

    /// <summary>Not while a room is about to open either: friends would join a world that stands still.</summary>
    public static bool IsSolo =>
        !NetGameManager.IsInOnlineRoom() && !ThornveilNetworkSession.Instance.HasPendingHostRoomCreation;

    public static void PauseForSoloMenu()
    {
        if (IsActive || !IsSolo || !NetGameBootstrap.WorldPlayReady) return;
        IsActive = true;
        timeScaleBeforePause = Clock.Scale;
        Clock.Scale = 0;
        SetSimulationEnabled(false);
        InputManager.Instance?.CancelActiveGameplayInput();
    }

    public static void ResumeFromSoloMenu()
    {
        if (!IsActive) return;
        ForceClear();
        if (NetGameBootstrap.WorldPlayReady && !NetGameBootstrap.IsRoomSimulationPaused) SetSimulationEnabled(true);
    }

    /// <summary>Lets time run again and leaves the simulation to the caller.</summary>
    public static void ForceClear()
    {
        if (!IsActive) return;
        IsActive = false;
        Clock.Scale = timeScaleBeforePause > SlowestTimeScale ? timeScaleBeforePause : 1;
    }

    static void SetSimulationEnabled(bool enabled) => World.Default?.GetSystem<SimulationGroup>().Enabled = enabled;
}
