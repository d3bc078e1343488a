using Engine.Animation;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

// The card of the current quest, and the red dots that pulse while a reward waits.
public sealed partial class SceneMain
{
    const string QuestButton = "topCenter/grid/[CLK]task", QuestCard = QuestButton + "/animaRoot";
    const string AchievementButton = "topRight/[CLK]achievement", CollectionButton = "topRight/[CLK]collection";

    /// <summary>The card dips out of the screen by this much, and comes back.</summary>
    const float CardSlide = 72, CardSlideSeconds = 0.2f;

    const float PulseScale = 1.22f, PulseSeconds = 0.55f;

    Tween? cardSlide;

    static void SetRewardHintVisible(SceneObject button, bool visible)
    {
        var dot = button.Find("iconRed")!;
        if (dot.Active == visible) return;
        dot.Active = visible;
        Tweens.Kill(dot);
        if (!visible) return;
        Tween.To(1, PulseScale, PulseSeconds, scale => dot.LocalScale = new(scale))
            .Eased(Ease.InOutSine).Looped(style: LoopStyle.BackAndForth).BoundTo(dot);
    }

    void InitQuestTask()
    {
        AddObserver(QuestTaskProxy.Evt_TaskUpdate, _ => OnTaskUpdate());
        Listen(AchievementService.Instance, nameof(AchievementService.Changed), (int _) => RefreshHudRewardHints());
        Listen(CollectionService.Instance, nameof(CollectionService.Changed), RefreshHudRewardHints);
    }

    void RefreshHudRewardHints()
    {
        SetRewardHintVisible(Find(AchievementButton), AchievementService.Instance.HasClaimableReward);
        SetRewardHintVisible(Find(CollectionButton), CollectionService.Instance.HasClaimableReward);
    }

    /// <summary>The chain ends with a quest that has been claimed, and then the card goes.</summary>
    void UpdateQuestTask()
    {
        var quest = QuestTaskProxy.Instance.displayModel;
        Find(QuestButton).Active = quest is { rewardGeted: false };
        SetRewardHintVisible(Find(QuestCard), quest is { IsClaimable: true });
        if (quest is null) return;
        if (quest.rewardGeted) Debug.Log("已全部完成 隐藏任务入口 后续逻辑等补充");

        int target = quest.info.CompleteCount;
        string color = quest.completed ? "#3bb02a" : "#F8C26A";
        PanelQuestTask.ShowIcon(Find<Image>($"{QuestCard}/descT/icon"), quest.info);
        Find<Label>($"{QuestCard}/descT").Text = quest.info.Title;
        Find<Label>($"{QuestCard}/countT").Text = $"<color={color}>（{Math.Min(quest.count, target)}/{target}）</color>";
    }

    void OnTaskUpdate()
    {
        UpdateQuestTask();
        if (cardSlide is { IsActive: true }) return;
        var card = Find(QuestCard).Box();
        float rest = card.AnchoredPosition.Y;
        cardSlide = Tween.To(rest, rest + CardSlide, CardSlideSeconds, y => card.SetAnchoredPosY(y))
            .Looped(2, LoopStyle.BackAndForth).Unscaled().BoundTo(this);
    }
}
