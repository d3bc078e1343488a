using Engine.Hosting;
using Thornveil.MapEditor;
using Thornveil.Network;
using Thornveil.Platform;
using Thornveil.WorldGeneration;

namespace Thornveil;

/// <summary>
/// All that the game keeps in static members rather than in a manager, a system or the facade. Tests, scenarios and the
/// gallery start it many times in one process, so a new member of that kind gets a line here.
/// </summary>
static class StaticState
{
    public static void ForgetWhenTheAppStops()
    {
        App.Stopped -= Forget;
        App.Stopped += Forget;
    }

    static void Forget()
    {
        NetGameBootstrap.StopGameNetworkLayer();
        MultiplayerWorldEnterHelper.ClearMapBootstrapMode();
        NetPvpSettings.AllowPvp = false;
        AppData.ForgetAll();
        PlatformEvents.ClearAll();
        Developer.IsOn = false;

        GameplayPause.ForceClear();
        WorldEntryWarmupGate.End();
        WorldBuildingEntitySpawnCoordinator.Reset();
        MiniMapSystem.Forget();

        WorldTileContextResolver.UnregisterAll();
        PostEffectManager.SetSuspendedForMapEditor(false);

        Ambience.ForgetListeners();
        QuestTaskProxy.ForgetListeners();
        TileExtraDataNetSync.ForgetListeners();
        CreatureContainerUtil.ForgetListeners();
    }
}
