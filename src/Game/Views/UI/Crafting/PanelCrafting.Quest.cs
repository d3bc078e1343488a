using Engine.Animation;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

// The button that leads to the recipe which the current quest asks for.
public sealed partial class PanelCrafting
{
    /// <summary>The card leaves its frame upwards while the quest changes.</summary>
    const float QuestCardAway = 82, QuestCardSeconds = 0.2f;

    /// <summary>What the card takes from the categories above it.</summary>
    const float QuestCardRoom = 72;

    SceneObject QuestCard => Find("[CLK]task/animaRoot");

    static QuestTaskInfo? Quest => QuestTaskProxy.Instance.lastModel?.info;

    /// <summary>Null unless the quest asks for something that this panel offers.</summary>
    int? QuestItemId => Quest is { Type: TaskType.GetItem, Values: [var itemId, ..] } && CategoryOffering(itemId) is not null
        ? itemId
        : null;

    void FollowQuest()
    {
        AddObserver(QuestTaskProxy.Evt_TaskUpdate, _ => SlideQuestCard(QuestCardAway).OnComplete(UpdateQuestTask));
        UpdateQuestTask();
        if (QuestItemId is { } itemId) TryTurnToPageOf(itemId);
    }

    void UpdateQuestTask()
    {
        ShowQuestCard(QuestItemId is not null);
        if (QuestItemId is null || Quest is not { } quest) return;
        PanelQuestTask.ShowIcon(Find<Image>("[CLK]task/animaRoot/taskIcon"), quest);
        SlideQuestCard(0);
    }

    void ShowQuestCard(bool isShown)
    {
        var card = Find("[CLK]task");
        if (card.Active == isShown) return;
        card.Active = isShown;
        Find("TagGrid").Box().OffsetMin += new Vector2(0, isShown ? QuestCardRoom : -QuestCardRoom);
    }

    void ScrollToQuestItem()
    {
        if (QuestItemId is { } itemId) ScrollToItemId(itemId);
    }

    Tween SlideQuestCard(float y)
    {
        var card = QuestCard.Box();
        Tweens.Kill(card);
        return Tween.To(card.AnchoredPosition.Y, y, QuestCardSeconds, at => card.SetAnchoredPosY(at)).BoundTo(card);
    }
}
