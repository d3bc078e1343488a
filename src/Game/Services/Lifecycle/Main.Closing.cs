using System.Collections;
using Engine.Hosting;
using Engine.Scene;
using Engine.Time;
using Thornveil.Network;
using ThornveilWorldSystem;

namespace Thornveil;

// Closing the window loses nothing: the world is saved first. The map editor saves its map.
public sealed partial class Main
{
    const double SecondsToRead = 2;

    /// <summary>The player is being asked; closing the window now is an answer too.</summary>
    bool isOfferingToQuit;

    /// <summary>Whoever clicks sooner has not read the question: he clicks again because the window is still there.</summary>
    double answersCountFrom;

    Routine? closing;

    static ThornveilSaveSystem Saves => World.Default!.GetSystem<ThornveilSaveSystem>();

    /// <summary>For a player who has no choice: the world is saved if it can be, and the game ends in any case.</summary>
    public void SaveAndQuit()
    {
        TrySaveNow();
        QuitGame();
    }

    /// <summary>The save that should have been the last has failed.</summary>
    void OfferToQuitUnsaved()
    {
        isOfferingToQuit = true;
        answersCountFrom = Clock.Real + SecondsToRead;
        TipsManager.GetInstance().Alert("存档没有成功。\n仍要退出游戏吗？", "退出", "取消", (_, isOk, _) =>
        {
            isOfferingToQuit = false;
            if (isOk) QuitGame();
        });
    }

    /// <summary>For whoever has saved because the window is being closed. If that has failed, the player is asked.</summary>
    public bool MayClose(bool isSaved)
    {
        if (isSaved || isOfferingToQuit) return true;
        OfferToQuitUnsaved();
        return false;
    }

    internal bool SaveBeforeClosing()
    {
        if (isOfferingToQuit && !App.IsLastFrame) return Clock.Real >= answersCountFrom;
        if (!QuickStart.IsPlaying || App.IsLastFrame) return MayClose(isSaved: TrySaveNow());
        if (closing is { IsDone: false }) return false;

        // It covers the game: a reward that was claimed now would count as claimed, and be in no save.
        TipsManager.GetInstance().Alert("正在存档，随后退出", null, null, null, disableBgClickClose: true);
        closing = StartRoutine(SaveAndClose());
        return false;
    }

    /// <summary>Frames go on: a slow drive takes many seconds, and a desktop ends a window that does not answer.</summary>
    IEnumerator SaveAndClose()
    {
        yield return NetGameBootstrap.SettleBeforeLeaving();
        NetGameBootstrap.SetRoomSimulationPaused(true);

        // A running save recorded the world as it was earlier, and the world may end with it, on the way into the next.
        while (Saves.IsSaving && !Saves.IsLastSave) yield return null;
        bool hasBegun = QuickStart.IsPlaying && Saves.SaveGame(isLast: true);
        while (Saves.IsSaving) yield return null;

        if (!QuickStart.IsPlaying || (hasBegun && Saves.LastSaveSucceeded)) App.Quit();
        else
        {
            NetGameBootstrap.CallOffLeaving();
            if (!isOfferingToQuit) OfferToQuitUnsaved();
        }
    }

    /// <summary>Also true when there is no world to save.</summary>
    internal static bool TrySaveNow()
    {
        // The end of a running save may also be the end of the world, on the way into the next one.
        if (!Saves.IsLastSave) Saves.FinishNow();
        if (!QuickStart.IsPlaying) return true;

        bool hasBegun = Saves.SaveGame(isLast: true);
        Saves.FinishNow();
        return hasBegun && Saves.LastSaveSucceeded;
    }
}
