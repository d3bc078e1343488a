using Thornveil.Network;

namespace Thornveil;

// The way into the next world. It is taken only after a good save, because the character comes back out of that save.
public sealed partial class WorldCtrl
{
    ChangeStep change;

    /// <summary>What a player who has agreed to go still waits for.</summary>
    enum ChangeStep { None, EarlierSave, LastSave }

    void ChangeWorld()
    {
        if (change != ChangeStep.None) return;

        // A running save recorded the world as it was before the player decided to go.
        if (IsOwnWorld && SaveSystem.IsSaving) change = ChangeStep.EarlierSave;
        else if (!TryBeginLastSave()) return;

        // Whoever died now would not see it, and his grave would lie in the world that he leaves for good.
        NetGameBootstrap.SetRoomSimulationPaused(true);
        ShowView(ViewName.PanelChangeWorldLoading);
    }

    bool TryBeginLastSave()
    {
        bool hasBegun = IsOwnWorld && SaveSystem.SaveGame();
        if (hasBegun) change = ChangeStep.LastSave;
        else TipsManager.GetInstance().AddTips("现在无法前往下一个世界，请稍后再试", TipsManager.TipsType.Warning);
        return hasBegun;
    }

    void OnGameSaveEnd()
    {
        ThornveilNetworkSession.Instance.NotifyWorldSaved(SaveSystem.LastSaveSucceeded);
        var ended = change;
        change = ChangeStep.None;
        if (ended == ChangeStep.EarlierSave && !TryBeginLastSave()) AbandonChange();
        else if (ended == ChangeStep.LastSave && SaveSystem.LastSaveSucceeded) EnterNextWorld();
        else if (ended == ChangeStep.LastSave) AbandonChange();
    }

    void EnterNextWorld()
    {
        // Not before the save, which includes the weather; and if that fails, all go on in the same storm.
        Ambience.Silence();

        // Guests have a copy of the old world, and no message takes them along.
        if (NetGameManager.IsInOnlineRoom()) NetGameBootstrap.NotifyWorldLeft();
        ConsoleCtrl.Instance.Clear();
        BuildGrid(then: Generator.GenNextWorld);
    }

    void AbandonChange()
    {
        change = ChangeStep.None;
        NetGameBootstrap.SetRoomSimulationPaused(false);
        HideView(ViewName.PanelChangeWorldLoading);
    }
}
