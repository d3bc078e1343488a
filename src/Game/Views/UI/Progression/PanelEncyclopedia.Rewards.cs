using Engine.Interface;
using Engine.Scene;
using Vesk.Utils.Components;

namespace Thornveil;

// How far along he is, and the strip of what that earns.
public sealed partial class PanelEncyclopedia
{
    const string ClaimButton = "ScrollView/[CLK]GetReward";

    ScrollView rewardList = null!;

    CollectionRewardDefinition? SelectedReward => Service.Rewards.ElementAtOrDefault(rewardList.SelectedIndex);

    static void HidePreview() => HideView(nameof(PanelItemInfo));

    static void FillReward(SceneObject node, int index)
    {
        if (Service.Rewards.ElementAtOrDefault(index) is not { } reward) return;
        var state = Service.GetRewardState(reward.Id);
        var cell = new StepCell(node);
        node.Name = $"reward{reward.Id}";
        ConfigSafe.TryGetValidItem(reward.FirstItem.ItemId, out var item);
        cell.Icon.SetSpriteWithAtlas(reward.IconAtlas, reward.Icon == "" ? item.Icon : reward.Icon);
        cell.Show(reward.Caption, state == CollectionRewardState.Locked, isMarked: state == CollectionRewardState.Claimed);
        cell.ShowArrow(hasNext: index < Service.Rewards.Count - 1, isLit: true);

        var pointer = UIPointerUtil.Get(node.Find("SelectArea")!);
        pointer.onFirstLongPress = pointer.onRest = _ =>
        {
            if (item.IsEmpty || pointer.HasMovedBeyondSlop) return;
            new ItemInfoArgs(cell.Icon.Object, ItemProxy.CreateItem(item.Id, reward.FirstItem.Count)).Show();
        };
        pointer.onPointerUp = pointer.onPointerExit = _ => HidePreview();
    }

    void InitRewards()
    {
        rewardList = Find<ScrollView>("ScrollView");
        rewardList.onItemUpdate = FillReward;
        rewardList.onItemSelectedUpdate = StepCell.ShowSelected;
        rewardList.onSelectChange = (_, _) => RefreshClaimButton();
    }

    /// <summary>It opens at a reward that waits, which may lie far along the strip.</summary>
    void RebuildRewards()
    {
        Defer(HidePreview);
        var rewards = Service.Rewards.ToList();
        rewardList.New(rewards.Count, resetContentPos: false, clearSelection: false, forceRefreshContentSize: true);
        int waiting = rewards.FindIndex(reward => Service.GetRewardState(reward.Id) == CollectionRewardState.Claimable);
        if (waiting >= 0) rewardList.MoveToIndex(waiting);
        if (rewards.Count > 0) rewardList.SelectSet(waiting >= 0 ? waiting : Math.Max(0, rewardList.SelectedIndex), true);
        RefreshRewards();
    }

    void RefreshRewards()
    {
        foreach (var cell in rewardList.GetScrollViewItems()) rewardList.UpdateData(cell.Index);
        Find<Label>("ScrollView/Text").Text = $"{Service.CurrentProgress}/{Service.TotalCount}";
        Find<Image>("ScrollView/Progress").FillAmount = (float)Service.CurrentProgress / Math.Max(1, Service.TotalCount);
        RefreshClaimButton();
    }

    void RefreshClaimButton()
    {
        var state = Service.GetRewardState(SelectedReward?.Id ?? 0);
        CraftingDisplayUtil.SetAvailable(Find(ClaimButton), state == CollectionRewardState.Claimable);
        Find<Label>($"{ClaimButton}/T").Text = state == CollectionRewardState.Claimed ? "已领取" : "领取";
    }

    void ClaimSelectedReward()
    {
        string? tip = Service.ClaimReward(SelectedReward?.Id ?? 0) switch
        {
            CollectionRewardResult.Success => "图鉴奖励已领取",
            CollectionRewardResult.NotReached => "图鉴进度尚未达成",
            CollectionRewardResult.InvalidReward => "图鉴奖励配置无效",
            _ => null,
        };
        if (tip is not null) TipsManager.GetInstance().AddTips(tip, blur: true);
    }
}
