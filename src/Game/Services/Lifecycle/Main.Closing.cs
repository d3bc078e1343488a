using System.Collections;
using Engine.Hosting;
using Thornveil.Network;
using ThornveilWorldSystem;

namespace Thornveil;

// Closing the window loses nothing: the world is saved first. The map editor saves its map.
public sealed partial class Main
{
    /// <summary>The player is being asked; to close the window now is an answer too.</summary>
    bool isOfferingToQuit;

    /// <summary>The room is being settled; who closes the window again does not wait for that.</summary>
    bool isSettling;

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
        TipsManager.GetInstance().Alert("存档没有成功。\n仍然退出游戏吗？", "退出", "取消", (_, isOk, _) =>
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
        if (isOfferingToQuit && !App.IsLastFrame) return true;
        if (NetGameBootstrap.Room is not null && QuickStart.IsPlaying && !isSettling && !App.IsLastFrame)
        {
            isSettling = true;
            StartRoutine(SettleAndClose());
            return false;
        }

        bool isSaved = TrySaveNow();
        if (!isSaved && isSettling) NetGameBootstrap.CallOffLeaving();
        return MayClose(isSaved);
    }

    IEnumerator SettleAndClose()
    {
        yield return NetGameBootstrap.SettleBeforeLeaving();
        if (!isOfferingToQuit) App.AskToClose();
        isSettling = false;
    }

    /// <summary>Also true when there is no world to save.</summary>
    internal static bool TrySaveNow()
    {
        // The end of a running save may also be the end of the world, on the way into the next one.
        var saves = World.Default!.GetSystem<ThornveilSaveSystem>();
        saves.FinishNow();
        if (!QuickStart.IsPlaying) return true;

        bool hasBegun = saves.SaveGame(isLast: true);
        saves.FinishNow();
        return hasBegun && saves.LastSaveSucceeded;
    }
}
