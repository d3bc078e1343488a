using static Thornveil.AchievementConditionType;

namespace Thornveil;

// What the game reports, and how that unlocks.
public sealed partial class AchievementService
{
    /// <summary>While a batch runs: the values that it has touched, as they were before it.</summary>
    Dictionary<AchievementConditionDefinition, int>? beforeBatch;

    ILookup<AchievementConditionType, int>? pendingTargets;

    /// <summary>A deed: this many of an item, creature, buff or quest.</summary>
    public void Report(AchievementConditionType type, int targetId, int count = 1)
    {
        if (count < 1) return;
        UpdateIndexed(type, targetId, count, forceCurrent: false);
        if (targetId != 0) UpdateIndexed(type, 0, count, forceCurrent: false);
    }

    /// <summary>A state, which may also fall.</summary>
    public void SetCurrent(AchievementConditionType type, int targetId, int value)
    {
        value = Math.Max(0, value);
        UpdateIndexed(type, targetId, value, forceCurrent: true);
        if (targetId != 0) UpdateIndexed(type, 0, value, forceCurrent: true);
    }

    public void ReportPlacedItem(int itemId, int tileI, int tileJ)
    {
        if (itemId <= 0) return;
        Report(PlaceItem, itemId);
        tracker.RequestRoomRecheck(tileI, tileJ);
        QuestTaskProxy.Report(TaskType.UseItem, itemId);
    }

    public void RefreshMagicState(MagicProxy magics) => Batch(() =>
    {
        var learned = magics.itemMagicModelList;
        SetCurrent(LearnMagicCount, 0, learned.Count);
        int level = learned.Select(magic => (int)magic.MagicData.Lv).Append(0).Max();
        foreach (int target in CollectPendingTargets(OwnMagicLevel))
            SetCurrent(OwnMagicLevel, target, level >= target ? 1 : 0);
        SetCurrent(OwnMagicLevel, 0, level);
    });

    /// <summary>Some locked achievement has a condition of this type.</summary>
    public bool HasPending(AchievementConditionType type) => pendingTargets?.Contains(type) ?? false;

    /// <summary>The targets, other than 0, that are still worth looking for.</summary>
    public IEnumerable<int> CollectPendingTargets(AchievementConditionType type) =>
        pendingTargets?[type].Where(id => id > 0) ?? [];

    /// <summary>
    /// Measuring target after target gives the aggregates each value in turn. Any of them may unlock, but only what differs
    /// at the end is announced and saved; otherwise a player who stands still would write the file at every poll.
    /// </summary>
    public void Batch(Action measure)
    {
        if (beforeBatch is not null)
        {
            measure();
            return;
        }

        var before = beforeBatch = [];
        try
        {
            measure();
        }
        finally
        {
            beforeBatch = null;
        }
        foreach (var (condition, old) in before)
            if (progress[condition.AchievementId] is { Unlocked: false } record && record.Get(condition.Id) != old)
                Announce(record);
    }

    void UpdateIndexed(AchievementConditionType type, int targetId, int value, bool forceCurrent)
    {
        foreach (var condition in Table.ListeningOn(type, targetId))
        {
            var record = EnsureProgress(condition.AchievementId);
            if (record.Unlocked) continue;
            int old = record.Get(condition.Id);
            long wanted = forceCurrent || condition.CurrentValue ? value : (long)old + value;
            int now = (int)Math.Min(wanted, condition.RequiredCount);
            if (now == old) continue;

            record.Set(condition.Id, now);
            if (IsComplete(record)) Unlock(record);
            else if (beforeBatch is null) Announce(record);
            else beforeBatch.TryAdd(condition, old);
        }
    }

    bool IsComplete(AchievementProgressData record) =>
        Table.ConditionsOf(record.AchievementId).All(condition => record.Get(condition.Id) >= condition.RequiredCount);

    void Unlock(AchievementProgressData record)
    {
        record.Unlocked = true;
        record.UnlockTime = UnixSeconds;
        RebuildPendingTargets();
        Announce(record);
        Unlocked?.Invoke(Table.Find(record.AchievementId)!);
    }

    void Announce(AchievementProgressData record)
    {
        RequestSave();
        Changed?.Invoke(record.AchievementId);
    }

    void RebuildPendingTargets() => pendingTargets = Table.Conditions
        .Where(condition => !IsUnlocked(condition.AchievementId))
        .SelectMany(condition => condition.TargetIds, (condition, target) => (condition.Type, target))
        .Distinct().ToLookup(pair => pair.Type, pair => pair.target);
}
