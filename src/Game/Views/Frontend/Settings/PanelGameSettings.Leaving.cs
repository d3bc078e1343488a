using System.Collections;
using Engine.Scene;
using Thornveil.Network;
using ThornveilWorldSystem;

namespace Thornveil;

// The two ways out of a world. Both save first, and neither goes on past a failed save without asking.
public sealed partial class PanelGameSettings
{
    /// <summary>The last save is under way, and the panel takes no input.</summary>
    public bool IsLeaving { get; private set; }

    static string WhatHappensToTheRoom =>
        ThornveilNetworkSession.Instance.IsHost ? "你的房间会随之关闭，朋友们也要离开。\n" : "";

    static ThornveilSaveSystem Saves => World.Default!.GetSystem<ThornveilSaveSystem>();

    // Esc may close this panel while the question fades; leaving must outlast it.
    void AskToLeave(string way, Action leave) => TipsManager.GetInstance().Confirm(
        $"确定{way}吗？\n{WhatHappensToTheRoom}(存档完成前请勿结束进程)", () => MonoLinker.Instance.StartRoutine(SaveAndLeave(way, leave)));

    IEnumerator SaveAndLeave(string way, Action leave)
    {
        IsLeaving = true;
        if (NetGameBootstrap.Room is not null) yield return NetGameBootstrap.SettleBeforeLeaving();

        // A running save recorded the world as it was before the player decided to go.
        yield return Wait.Until(() => !Saves.IsSaving);
        if (!Saves.CanSave)
        {
            Stay();
            TipsManager.GetInstance().AddTips("现在无法存档，请稍后再试", TipsManager.TipsType.Warning);
            yield break;
        }

        NetGameBootstrap.SetRoomSimulationPaused(true);
        bool hasBegun = Saves.SaveGame(isLast: true);
        yield return Wait.Until(() => !Saves.IsSaving);
        if (hasBegun && Saves.LastSaveSucceeded)
        {
            TipsManager.GetInstance().AddTips($"存档完毕 正在{way}");
            leave();
            yield break;
        }

        Stay();
        TipsManager.GetInstance().Confirm($"存档没有成功。\n仍要{way}吗？", leave);
    }

    void Stay()
    {
        IsLeaving = false;
        NetGameBootstrap.CallOffLeaving();
    }

    /// <summary>Leaving the world also leaves the room.</summary>
    static void BackToMainMenu()
    {
        TilePanels.CloseAll();
        SendCommand(CtrlName.WorldCtrl, WorldCtrl.DESTROY_WORLD);
    }
}
