namespace Thornveil;

// What the two account files hold. The properties stand in the order of the keys.

public sealed class AchievementSaveData
{
    public const int CurrentSaveVersion = 2;

    public int Version { get; set; } = CurrentSaveVersion;

    public List<AchievementProgressData> Achievements
    {
        get;
        set => field = value?.FindAll(record => record is not null) ?? [];
    } = [];
}

public sealed class AchievementProgressData
{
    public int AchievementId { get; set; }
    public bool Unlocked { get; set; }
    public bool RewardClaimed { get; set; }
    public bool PopupShown { get; set; }

    /// <summary>In seconds since 1970; 0 while it is locked.</summary>
    public long UnlockTime { get; set; }

    public List<int> ConditionIds { get; set => field = value ?? []; } = [];

    /// <summary>Of the condition that stands at the same index.</summary>
    public List<int> Values { get; set => field = value ?? []; } = [];

    public int Get(int conditionId) => Values.ElementAtOrDefault(ConditionIds.IndexOf(conditionId));

    public void Set(int conditionId, int value)
    {
        if (!ConditionIds.Contains(conditionId)) ConditionIds.Add(conditionId);
        while (Values.Count < ConditionIds.Count) Values.Add(0);
        Values[ConditionIds.IndexOf(conditionId)] = value;
    }
}

public sealed class CollectionSaveData
{
    /// <summary>Of the tables at the last write. Nothing depends on it.</summary>
    public int Version { get; set; } = 1;

    /// <summary>It never falls, so a table that drops entries takes no reward back.</summary>
    public int MaxProgress { get; set; }

    public HashSet<int> UnlockedIds { get; set => field = value ?? []; } = [];
    public HashSet<int> ClaimedRewardIds { get; set => field = value ?? []; } = [];
    public List<CollectionUnlockRecord> UnlockRecords { get; set => field = value ?? []; } = [];
}

public enum CollectionUnlockSource { Unknown, Inventory, Mined, InventoryRecheck, Killed }

/// <param name="Time">In seconds since 1970.</param>
public readonly record struct CollectionUnlockRecord(int Id, long Time, CollectionUnlockSource Source);
