using System.Collections;
using Engine.Scene;
using Thornveil.Network;
using ThornveilWorldSystem;

namespace Thornveil;

// The two ways out of a world. Both save first, and neither goes on past a failed save without asking.
public sealed partial class PanelGameSettings
{
    /// <summary>By then a tile that was placed stands, and a pile that was thrown lies in the world.</summary>
    const int FramesUntilBuilt = 4;

    /// <summary>The last save is under way, and the panel takes no input.</summary>
    public bool IsLeaving { get; private set; }

    static ThornveilSaveSystem Saves => World.Default!.GetSystem<ThornveilSaveSystem>();
    static ThornveilNetworkSession Session => ThornveilNetworkSession.Instance;

    // Esc may close this panel while the question fades; the leaving must outlast it.
    void AskToLeave(string way, Action leave) => Confirm(
        $"确定{way}吗？\n(存档完成前请勿结束进程)", () => MonoLinker.Instance.StartRoutine(SaveAndLeave(way, leave)));

    IEnumerator SaveAndLeave(string way, Action leave)
    {
        IsLeaving = true;
        if (NetGameBootstrap.Room is { } room) yield return SettleWith(room);

        // A save that is running has taken its look at the world before the player decided to go.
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
        Confirm($"存档没有成功。\n仍然{way}吗？", leave);
    }

    /// <summary>An item that is on its way while one side saves would be in both saves, or in neither.</summary>
    static IEnumerator SettleWith(RoomGame room)
    {
        // The guests stand still, while the host's world goes on to take in what they have sent.
        if (Session.IsHost) Session.BroadcastHostSaving();
        else NetGameBootstrap.SetRoomSimulationPaused(true);
        yield return Wait.Until(room.Subject<Dealings>().Settle());
        for (int frame = 0; frame < FramesUntilBuilt; frame++) yield return null;
    }

    void Stay()
    {
        IsLeaving = false;
        NetGameBootstrap.SetRoomSimulationPaused(Session.Trouble.Current is not null);
        Session.CallOffHostSaving();
    }

    /// <summary>Leaving the world also leaves the room.</summary>
    static void BackToMainMenu()
    {
        PostNotification(NotifName.HIDE_ALL_PANEL);
        SendCommand(CtrlName.WorldCtrl, WorldCtrl.DESTROY_WORLD);
    }
}
