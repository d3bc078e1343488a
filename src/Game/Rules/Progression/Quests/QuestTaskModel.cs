namespace Thornveil;

/// <summary>A quest that a character has unlocked.</summary>
/// <param name="id">It is kept even when the table has lost the row, so that a later table finds the progress again.</param>
public sealed class QuestTaskModel(int id) : Model
{
    public const string KEY_count = "QuestTaskModel.count", KEY_rewardGeted = "QuestTaskModel.rewardGeted";

    public int id { get; } = id;
    public QuestTaskInfo info { get; } = QuestTaskInfoProvider.Instance.Get(id);

    /// <summary>It may pass the target.</summary>
    public int count { get; set => Set(ref field, value, KEY_count); }

    public bool rewardGeted { get; set => Set(ref field, value, KEY_rewardGeted); }

    public bool completed => info.Id == 0 ? rewardGeted : count >= info.CompleteCount;

    public bool IsClaimable => completed && !rewardGeted;
}
