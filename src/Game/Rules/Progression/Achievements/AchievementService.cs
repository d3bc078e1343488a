namespace Thornveil;

public enum AchievementRewardResult { Success, NotFound, NotUnlocked, AlreadyClaimed, InventoryFull, InvalidReward }

/// <summary>The account's achievements. This file: what is known of them, their rewards, and what is saved.</summary>
public sealed partial class AchievementService : AccountService<AchievementService, AchievementSaveData>
{
    /// <summary>These asked for less before version 2 of the file.</summary>
    static readonly int[] Strengthened = [1002, 1028];

    readonly OrderedDictionary<int, AchievementProgressData> progress = [];

    AchievementRuntimeTracker tracker = null!;

    /// <summary>With the achievement's id: a value has changed, or it was unlocked or claimed.</summary>
    public event Action<int>? Changed;

    public event Action<AchievementDefinition>? Unlocked;

    public AchievementTable Table { get; internal set; } = AchievementTable.Load();

    public IReadOnlyList<AchievementDefinition> Definitions => Table.Ordered;

    public bool HasClaimableReward => Definitions.Any(each => IsRewardWaiting(each.Id));

    /// <summary>Null until a report has reached it.</summary>
    public AchievementProgressData? GetProgress(int achievementId) => progress.GetValueOrDefault(achievementId);

    public bool IsUnlocked(int achievementId) => GetProgress(achievementId) is { Unlocked: true };

    public bool IsRewardWaiting(int achievementId) =>
        GetProgress(achievementId) is { Unlocked: true, RewardClaimed: false };

    public AchievementRewardResult ClaimReward(int achievementId)
    {
        if (Table.Find(achievementId) is not { } achievement) return AchievementRewardResult.NotFound;
        var record = EnsureProgress(achievementId);
        if (!record.Unlocked) return AchievementRewardResult.NotUnlocked;
        if (record.RewardClaimed) return AchievementRewardResult.AlreadyClaimed;
        if (!achievement.TryGetReward(out var reward)) return AchievementRewardResult.InvalidReward;
        if (!InventoryReceive.TryReceiveRewards([reward])) return AchievementRewardResult.InventoryFull;

        record.RewardClaimed = true;
        WriteClaim();
        Changed?.Invoke(achievementId);
        return AchievementRewardResult.Success;
    }

    /// <summary>True once for each unlocked achievement: the caller is to announce it.</summary>
    public bool TryMarkPopupShown(int achievementId)
    {
        if (GetProgress(achievementId) is not { Unlocked: true, PopupShown: false } record) return false;
        record.PopupShown = true;
        BeginSave();
        return true;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        tracker = new(this);
    }

    protected override void OnUpdate()
    {
        tracker.Update();
        base.OnUpdate();
    }

    protected override void OnDestroy()
    {
        tracker.BindItemProxy(null);
        base.OnDestroy();
    }

    protected override AchievementSaveData Capture() => new() { Achievements = [.. progress.Values] };

    protected override void Restore(AchievementSaveData saved)
    {
        progress.Clear();
        foreach (var record in saved.Achievements) progress[record.AchievementId] = record;
        if (saved.Version < AchievementSaveData.CurrentSaveVersion) MigrateSave();
        RebuildPendingTargets();
    }

    void MigrateSave()
    {
        foreach (int id in Strengthened)
        {
            if (GetProgress(id) is not { Unlocked: true, RewardClaimed: false } record) continue;
            record.Unlocked = false;
            record.PopupShown = false;
            record.UnlockTime = 0;
        }
        WriteSave();
    }

    AchievementProgressData EnsureProgress(int achievementId) =>
        GetProgress(achievementId) ?? (progress[achievementId] = new() { AchievementId = achievementId });
}
