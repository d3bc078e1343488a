using Engine.Interface;
using Engine.Scene;
using Thornveil.Platform;
using Vesk.Utils.Components;

namespace Thornveil;

/// <summary>The lamplighter's notebook: every quest, how far the selected one has come, and its reward.</summary>
public sealed class PanelQuestTask : ViewBase
{
    ScrollView scrollView = null!;
    QuestTaskInfo[] infoArray = [];

    static QuestTaskProxy Quests => QuestTaskProxy.Instance;

    QuestTaskModel? Selected => ModelAt(scrollView.SelectedIndex);

    /// <summary>A quest without a picture shows its first reward.</summary>
    public static void ShowIcon(Image icon, QuestTaskInfo quest)
    {
        if (quest is { Icon: not "", IconAtlas: not "" }) icon.SetSpriteWithAtlas(quest.IconAtlas, quest.Icon);
        else if (quest.Rewards is [var first, ..] && ConfigSafe.TryGetValidItem(first.ItemId, out var item))
            icon.SetSpriteWithAtlas(AtlasName.Item, item.Icon);
        else icon.Sprite = null;
    }

    protected override void OnInitDone()
    {
        infoArray = QuestTaskInfoProvider.Instance.GetWholeList();
        scrollView = Find<ScrollView>("PivotCenter/ScrollView");
        scrollView.onItemUpdate = FillRow;
        scrollView.onItemSelectedUpdate = StepCell.ShowSelected;
        scrollView.onSelectChange = (_, _) => ShowSelected();
        scrollView.clickSelectEnable = index => ModelAt(index) is not null;
    }

    protected override void OnAppearStart()
    {
        AddObserver(QuestTaskProxy.Evt_TaskUpdate, _ => Refresh());
        scrollView.New(infoArray.Length, resetContentPos: false, forceRefreshContentSize: true);
        TurnToOpenPage();
    }

    protected override void OnCLK(SceneObject target)
    {
        switch (target.Name)
        {
            case "[CLK]get": Claim(); break;
            case "[CLK]cls": HideSelf(); break;
            case "[CLK]bbs": SDKInteractive.GetInstance().OpenGameBBS(); break;
        }
    }

    /// <summary>Null while it is locked.</summary>
    QuestTaskModel? ModelAt(int index) => infoArray.ElementAtOrDefault(index) is { } info ? Quests.GetModel(info.Id) : null;

    void Claim()
    {
        if (Selected is { } quest && Quests.TryClaim(quest.id)) TurnToOpenPage();
    }

    void TurnToOpenPage()
    {
        int index = Array.FindIndex(infoArray, info => info.Id == Quests.displayModel?.id);
        if (index < 0) return;
        scrollView.MoveToIndex(index);
        scrollView.SelectSet(index, true);
    }

    void Refresh()
    {
        foreach (var row in scrollView.GetScrollViewItems()) scrollView.UpdateData(row.Index);
        ShowSelected();
    }

    void ShowSelected()
    {
        Find("PivotCenter/[CLK]get").Active = Selected is { IsClaimable: true };
        Find<Label>("PivotCenter/descT").Text = Selected is { info: var info, count: var count }
            ? $"{info.Desc}<color=#277019>（{Math.Min(count, info.CompleteCount)}/{info.CompleteCount}）</color>"
            : "未解锁";
    }

    void FillRow(SceneObject row, int index)
    {
        row.Name = $"{index}";
        if (index == ScrollView.None) return;
        var quest = ModelAt(index);
        var cell = new StepCell(row);
        ShowIcon(cell.Icon, infoArray[index]);
        cell.Show(infoArray[index].Desc, isLocked: quest is null, isMarked: quest is { IsClaimable: true });
        cell.ShowArrow(hasNext: index < infoArray.Length - 1, isLit: quest is { rewardGeted: true });
    }
}
