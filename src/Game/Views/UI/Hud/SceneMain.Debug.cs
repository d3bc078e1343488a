using Engine.Interface;

namespace Thornveil;

// The developer's two panels. Without the developer setting they do not exist.
public sealed partial class SceneMain
{
    const string CreatureButton = "[CLK]Creature", CreatureInput = "topRight/Test/CreatureInputField";

    static readonly string[] DebugPanels = ["topLeft/Test", "topRight/Test"];

    readonly TestThornveil cheats = new();

    /// <summary>Shows the panels, or hides them.</summary>
    public void CheatSwtch()
    {
        foreach (string path in DebugPanels)
            if (skin.Find(path) is { } panel) panel.Active = !panel.Active;
    }

    void InitDebugPanels()
    {
        Find<InputField>(CreatureInput).Placeholder!.Text = $"生物编号0~{ConfigManager.Instance.CreatureDataMap.Count - 1}";
        if (Developer.IsOn) return;
        foreach (string path in DebugPanels) Find(path).DestroyNow();
    }

    void OnDebugCLK(string name)
    {
        switch (name)
        {
            case "[CLK]NextWorld": Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.CHANGE_WORLD); break;
            case "[CLK]Invincible":
                TipsManager.GetInstance().AddTips(TestThornveil.ToggleInvincible() ? "无敌模式已开启" : "无敌模式已关闭");
                break;
            case "[CLK]ItemPageUp": cheats.ItemPageUp(); break;
            case "[CLK]ItemPageDown": cheats.ItemPageDown(); break;
            case "[CLK]TimeAdd": TestThornveil.TimeAdd(); break;
            case "[CLK]GML": TestThornveil.LeftMove(); break;
            case "[CLK]GMR": TestThornveil.RightMove(); break;
            case "[CLK]GMU": TestThornveil.UpMove(); break;
            case "[CLK]GMD": TestThornveil.DownMove(); break;
            case "[CLK]CreatureInputField":
                if (short.TryParse(Find<InputField>(CreatureInput).Text, out short kind)) TestThornveil.CreateLocalCreature(kind);
                break;
            case [.., var digit] when name == CreatureButton + digit:
                TestThornveil.CreateLocalCreature((short)(digit - '1'));
                break;
        }
    }
}
