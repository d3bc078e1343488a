using System.Collections;
using Engine.Scene;
using Thornveil.Network;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>The settings inside a world: they pause a solo game, and lead out of it by way of a save.</summary>
public sealed class PanelGameSettings : SettingsView
{
    /// <summary>Time to read that the save is done.</summary>
    const float FarewellSeconds = 0.5f;

    /// <summary>The buttons that lead to views which the game does not have.</summary>
    static readonly string[] Dormant =
        ["[CLK]cheat", "[CLK]BtnGameChangeBtn", "[CLK]help", "[CLK]BtnGameWorldBackMainMenu"];

    /// <summary>The last save is under way, and the panel answers to nothing.</summary>
    public bool IsLeaving { get; private set; }

    public override void Dispose()
    {
        Resume();
        base.Dispose();
    }

    protected override void OnInitDone()
    {
        base.OnInitDone();
        foreach (string name in Dormant) skin.FindDeep(name)!.Active = false;
    }

    protected override void OnAppearStart()
    {
        GameplayPause.PauseForSoloMenu();
        base.OnAppearStart();
    }

    protected override void OnDisappearDone() => Resume();

    protected internal override void OnEscape()
    {
        if (!IsLeaving) HideSelf();
    }

    protected override void OnCLK(SceneObject target)
    {
        if (IsLeaving) return;
        if (target.Name == "[CLK]BtnGameWorldExit") AskToQuit();
        else base.OnCLK(target);
    }

    /// <summary>Settings that were opened again while these faded have taken the pause over.</summary>
    void Resume()
    {
        if (Views?.GetActiveView<PanelGameSettings>() is not { } open || open == this) GameplayPause.ResumeFromSoloMenu();
    }

    void AskToQuit() => TipsManager.GetInstance().Alert("确定退出游戏吗？\n(存档完成前请勿结束进程)", "确定", "取消", (_, isOk, _) =>
    {
        // Esc may close this panel while the question fades; the leaving must outlast it.
        if (isOk) Main.Instance!.StartRoutine(SaveAndQuit());
    });

    IEnumerator SaveAndQuit()
    {
        IsLeaving = true;
        NetGameBootstrap.SetRoomSimulationPaused(true);

        // A save that is running may have taken its last look at the world before the pause.
        var saves = World.Default!.GetSystem<ThornveilSaveSystem>();
        yield return Wait.Until(() => !saves.IsSaving);
        bool hasBegun = saves.SaveGame();
        yield return Wait.Until(() => !saves.IsSaving);

        if (hasBegun && saves.LastSaveSucceeded)
        {
            TipsManager.GetInstance().AddTips("存档完毕 正在退出游戏");
            yield return Wait.RealSeconds(FarewellSeconds);
            Main.Instance!.QuitGame();
        }
        else
        {
            IsLeaving = false;
            NetGameBootstrap.SetRoomSimulationPaused(false);
            Main.Instance!.OfferToQuitUnsaved();
        }
    }
}
