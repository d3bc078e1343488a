using Engine.Interface;

namespace Thornveil;

public sealed record CreateMapArgs(Action<MapInfo> OnCreateBack) : ViewArgs(nameof(PanelCreateMap));

/// <summary>Makes a world: its name, its seed, and how hard it is.</summary>
public sealed class PanelCreateMap : NamingForm<CreateMapArgs>
{
    static readonly string[] Descriptions =
    [
        "适合熟悉玩法的轻松探索。死亡后不会掉落物品；部分危险生物出现较晚，生存压力较低",
        "标准生存体验。死亡后会掉落背包物品，快捷栏与装备保留；危险生物按正常节奏出现",
        "高风险挑战。死亡后会掉落背包、快捷栏与全部装备；危险生物更早出现，需更谨慎规划探索与战斗",
        "极限生存压力。死亡后会掉落背包、快捷栏与全部装备；危险生物出现最早，环境威胁最高",
    ];

    InputField seedInputField = null!;
    int selectedIndex;

    protected override string NameWord => "地图名";

    protected override void OnInitDone()
    {
        base.OnInitDone();
        seedInputField = Find<InputField>("InfoGroup/Seed/InputField");
        seedInputField.Text = $"{Chance.Shared.NextUInt()}";

        // The shortened text is a change again, so digits come off the end until the number fits.
        seedInputField.ValueChanged += text =>
        {
            if (text != "" && !uint.TryParse(text, out _)) seedInputField.Text = text[..^1];
        };
        ShowDifficulty();
    }

    protected override void Step(string row, int step)
    {
        selectedIndex = Wrap(selectedIndex + step, Descriptions.Length);
        ShowDifficulty();
    }

    protected override bool TrySubmit(string name)
    {
        if (!uint.TryParse(seedInputField.Text, out uint seed)) return Refuse("种子不能为空");
        if (ArchiveFolder.IsWorldNameTaken(name)) return Refuse("已经有同名的地图了");
        if (!ArchiveFolder.CanNameNewWorld(name)) return Refuse("这个名字不能用作地图名");

        Debug.Log("地图创建完成");
        Args.OnCreateBack(new(name, seed, level: selectedIndex + 1));
        return true;
    }

    void ShowDifficulty()
    {
        ShowValue("Level", MapInfo.levelStrings[selectedIndex]);
        ShowValue("Describe", Descriptions[selectedIndex]);
    }
}
