using Thornveil.Network;

namespace Thornveil;

// The way into the next world. It is taken only after a good save, because the character comes back out of that save.
public sealed partial class WorldCtrl
{
    bool isSavingForChange;

    void ChangeWorld()
    {
        if (isSavingForChange) return;
        if (!IsOwnWorld || !SaveSystem.SaveGame())
        {
            TipsManager.GetInstance().AddTips("现在无法前往下一个世界，请稍后再试", TipsManager.TipsType.Warning);
            return;
        }

        isSavingForChange = true;
        Ambience.Silence();
        ShowView(ViewName.PanelChangeWorldLoading);
    }

    void OnGameSaveEnd()
    {
        ThornveilNetworkSession.Instance.NotifyWorldSaved(SaveSystem.LastSaveSucceeded);
        if (!isSavingForChange) return;
        isSavingForChange = false;
        if (SaveSystem.LastSaveSucceeded) EnterNextWorld();
        else AbandonChange();
    }

    void EnterNextWorld()
    {
        // Guests have a copy of the old world, and no message takes them along.
        if (NetGameManager.IsInOnlineRoom()) NetGameBootstrap.NotifyWorldLeft();
        ConsoleCtrl.Instance.Clear();
        BuildGrid(then: Generator.GenNextWorld);
    }

    void AbandonChange()
    {
        isSavingForChange = false;
        HideView(ViewName.PanelChangeWorldLoading);
        Ambience.Resume();
    }
}
