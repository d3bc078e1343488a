using Engine.Scene;

namespace Thornveil;

/// <summary>The settings of the title, where there is nothing to save before quitting.</summary>
public sealed class PanelMenuSettings : SettingsView
{
    protected override void OnCLK(SceneObject target)
    {
        if (target.Name != "[CLK]BtnGameExit") base.OnCLK(target);
        else TipsManager.GetInstance().Confirm("确定退出游戏吗？", QuitSoon);
    }
}
