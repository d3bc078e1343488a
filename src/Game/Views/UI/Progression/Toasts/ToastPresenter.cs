using Engine.Scene;

namespace Thornveil;

/// <summary>Announces what was unlocked: one banner of each kind at a time, and only while a world is played.</summary>
public sealed class ToastPresenter : Behaviour
{
    readonly Queue<AchievementToastArgs> achievements = [];
    readonly Queue<EncyclopediaToastArgs> entries = [];

    static ViewCore Views => Facade.Instance.ViewCore;

    protected override void OnCreate()
    {
        var service = AchievementService.Instance;
        foreach (var achievement in service.Definitions)
            if (service.GetProgress(achievement.Id) is { Unlocked: true, PopupShown: false })
                achievements.Enqueue(new(achievement));
        service.Unlocked += achievement => achievements.Enqueue(new(achievement));
        CollectionService.Instance.Unlocked += entry => entries.Enqueue(new(entry));
    }

    protected override void OnUpdate()
    {
        // What the player is being told rises to where the banner of an achievement hangs, and may be what earned it.
        bool isTelling = Views.GetActiveView<PanelTips>() is not null;
        if (!isTelling && TakeNext(achievements) is { } toast
            && AchievementService.Instance.TryMarkPopupShown(toast.Achievement.Id))
            toast.Show();
        // Painting the letters of one banner is enough for a frame.
        else TakeNext(entries)?.Show();
    }

    /// <summary>Null while it must wait.</summary>
    static T? TakeNext<T>(Queue<T> pending) where T : ViewArgs =>
        pending.TryPeek(out var next) && Views.currentScene is SceneMain { active: true } && !WorldEntryWarmupGate.Active
        && Views.GetActiveView(next.View) is null
            ? pending.Dequeue()
            : null;
}
