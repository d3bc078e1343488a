using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>
/// All achievements, the unlocked ones first; what the selected one asks for, and its reward. It opens at a reward that waits.
/// </summary>
public sealed class PanelAchievement : ViewBase
{
    const int MaxVisibleItemCount = 9;
    const string Details = "ScorllRect/Viewport/Content", ClaimButton = "Bottom/[CLK]make";

    ThingList list = null!;
    List<AchievementDefinition> displayItems = [];
    AchievementDefinition? current;

    static AchievementService Service => AchievementService.Instance;

    protected override void OnInitDone()
    {
        list = new(skin, MaxVisibleItemCount, RowAt) { MayClick = MayClick };
        list.Selected += index =>
        {
            if (IsSecret(displayItems[index])) return;
            current = displayItems[index];
            RefreshDetail();
        };
    }

    protected override void OnAppearStart()
    {
        Listen(Service, nameof(Service.Changed), (int _) => RebuildDisplayItems(keep: current));
        RebuildDisplayItems(keep: null);
    }

    protected override void OnCLK(SceneObject target)
    {
        if (target.Name == "[CLK]Cls") HideSelf();
        else if (target.Name == "[CLK]make" && current is not null) Answer(Service.ClaimReward(current.Id));
    }

    static bool IsSecret(AchievementDefinition achievement) => achievement.Hidden && !Service.IsUnlocked(achievement.Id);

    static string RewardIconOf(AchievementDefinition? achievement) =>
        achievement?.TryGetReward(out var reward) == true && ConfigSafe.TryGetValidItem(reward.ItemId, out var item)
            ? item.Icon
            : "";

    static string GetStateText(AchievementProgressData? progress) => progress switch
    {
        { RewardClaimed: true } => "状态：奖励已领取",
        { Unlocked: true } => "状态：已达成，奖励待领取",
        _ => "状态：未达成",
    };

    static void Answer(AchievementRewardResult result)
    {
        switch (result)
        {
            case AchievementRewardResult.Success: TipsManager.GetInstance().AddTips("成就奖励已领取", blur: true); break;
            case AchievementRewardResult.NotUnlocked: Alert("该成就尚未达成，暂时无法领取奖励。"); break;
            case AchievementRewardResult.InvalidReward: Alert("该成就奖励配置无效，请检查成就表奖励字段。"); break;
            case AchievementRewardResult.NotFound or AchievementRewardResult.InventoryFull: Alert("当前无法领取该成就奖励。"); break;
        }
    }

    static void Alert(string message) => new AlertArgs(message, "确定", null, null) { StaysOpen = true }.Show();

    bool MayClick(int index)
    {
        if (!IsSecret(displayItems[index])) return true;
        Alert("隐藏成就尚未达成，暂时无法查看条件。");
        return false;
    }

    ThingList.Row RowAt(int index)
    {
        var achievement = displayItems[index];
        string name = IsSecret(achievement) ? "隐藏成就" : achievement.Name;
        return new(achievement.Id, name, AtlasName.Item, RewardIconOf(achievement), Service.IsUnlocked(achievement.Id));
    }

    void RebuildDisplayItems(AchievementDefinition? keep)
    {
        displayItems = [.. Service.Definitions.OrderByDescending(achievement => Service.IsUnlocked(achievement.Id))];
        keep ??= displayItems.Find(achievement => Service.IsRewardWaiting(achievement.Id));
        int index = displayItems.FindIndex(achievement => keep is null ? !IsSecret(achievement) : achievement == keep);
        current = null;
        list.Rebuild(displayItems.Count);
        list.JumpTo(index);
        RefreshDetail();
    }

    void RefreshDetail()
    {
        var progress = Service.GetProgress(current?.Id ?? 0);
        Find<Label>($"{Details}/Item/ItemDesc").Text = current?.Name ?? "暂无成就";
        Find<Label>($"{Details}/Item/Description").Text = current?.Desc ?? "";
        Find<Label>($"{Details}/Condition/Description").Text =
            current is null ? "" : $"{current.ConditionDesc}\n{GetStateText(progress)}";
        Find("Bottom/Icon").Active = RewardIconOf(current) != "";
        Find<Image>("Bottom/Icon").SetItemIcon(RewardIconOf(current));
        CraftingDisplayUtil.SetAvailable(Find(ClaimButton), Service.IsRewardWaiting(current?.Id ?? 0));
    }
}
