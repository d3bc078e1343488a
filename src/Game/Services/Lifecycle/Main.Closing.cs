using ThornveilWorldSystem;

namespace Thornveil;

// Closing the window loses nothing: the world is saved first.
public sealed partial class Main
{
    /// <summary>The player is being asked; to close the window now is an answer too.</summary>
    bool isOfferingToQuit;

    /// <summary>The save that should have been the last has failed.</summary>
    public void OfferToQuitUnsaved()
    {
        isOfferingToQuit = true;
        TipsManager.GetInstance().Alert("存档没有成功。\n仍然退出游戏吗？", "退出", "取消", (_, isOk, _) =>
        {
            isOfferingToQuit = false;
            if (isOk) QuitGame();
        });
    }

    internal bool SaveBeforeClosing()
    {
        // The end of a running save may also be the end of the world, on the way into the next one.
        var saves = World.Default!.GetSystem<ThornveilSaveSystem>();
        saves.FinishNow();
        if (isOfferingToQuit || !QuickStart.IsPlaying) return true;

        bool hasBegun = saves.SaveGame();
        saves.FinishNow();
        if (hasBegun && saves.LastSaveSucceeded) return true;

        OfferToQuitUnsaved();
        return false;
    }
}
