using Engine.Input;
using Engine.Scene;

namespace Thornveil;

/// <summary>The settings inside a world: they pause a solo game, and lead out of it by way of a save.</summary>
public sealed partial class PanelGameSettings : SettingsView
{
    const string CheatButton = "[CLK]cheat";

    /// <summary>Only the controls for fingers can be moved.</summary>
    const string LayoutButton = "GamePanel/row/[CLK]BtnGameChangeBtn";

    public override void Dispose()
    {
        Resume();
        base.Dispose();
    }

    protected override void OnInitDone()
    {
        base.OnInitDone();
        Find(CheatButton).Active = Developer.IsOn;
    }

    protected override void OnAppearStart()
    {
        GameplayPause.PauseForSoloMenu();
        Find(LayoutButton).Active = Touches.AreInUse;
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
        switch (target.Name)
        {
            case "[CLK]BtnGameWorldBackMainMenu": AskToLeave("返回主菜单", BackToMainMenu); break;
            case "[CLK]BtnGameWorldExit": AskToLeave("退出游戏", QuitSoon); break;
            case "[CLK]BtnGameChangeBtn": ShowView(nameof(PanelChangeBtn)); break;
            case "[CLK]help": WebPage.Help.Open(); break;
            case CheatButton: GetView<SceneMain>()?.CheatSwtch(); break;
            default: base.OnCLK(target); break;
        }
    }

    /// <summary>Settings that were opened again while these faded have taken the pause over.</summary>
    void Resume()
    {
        if (Views?.GetActiveView<PanelGameSettings>() is not { } open || open == this) GameplayPause.ResumeFromSoloMenu();
    }
}
