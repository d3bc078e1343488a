namespace Thornveil;

public enum CollectionRewardState { Locked, Claimable, Claimed }

public enum CollectionRewardResult { Success, NotFound, NotReached, AlreadyClaimed, InventoryFull, InvalidReward, Busy }

// What is paid for the finds.
public sealed partial class CollectionService
{
    /// <summary>The items of a reward unlock entries, and whoever hears of that could claim it again.</summary>
    readonly HashSet<int> claimingRewards = [];

    public IReadOnlyList<CollectionRewardDefinition> Rewards => Table.Rewards;

    public bool HasClaimableReward => Rewards.Any(reward => GetRewardState(reward.Id) == CollectionRewardState.Claimable);

    public CollectionRewardDefinition? FindReward(int rewardId) => Rewards.FirstOrDefault(reward => reward.Id == rewardId);

    public CollectionRewardState GetRewardState(int rewardId)
    {
        if (FindReward(rewardId) is not { } reward) return CollectionRewardState.Locked;
        if (saveData.ClaimedRewardIds.Contains(rewardId)) return CollectionRewardState.Claimed;
        return saveData.MaxProgress >= reward.RequiredCount ? CollectionRewardState.Claimable : CollectionRewardState.Locked;
    }

    public CollectionRewardResult ClaimReward(int rewardId)
    {
        if (FindReward(rewardId) is not { } reward) return CollectionRewardResult.NotFound;
        if (saveData.ClaimedRewardIds.Contains(rewardId)) return CollectionRewardResult.AlreadyClaimed;
        if (saveData.MaxProgress < reward.RequiredCount) return CollectionRewardResult.NotReached;
        if (!claimingRewards.Add(rewardId)) return CollectionRewardResult.Busy;
        try
        {
            if (!reward.TryGetItems(out var items)) return CollectionRewardResult.InvalidReward;
            if (!InventoryReceive.TryReceiveRewards(items)) return CollectionRewardResult.InventoryFull;
            saveData.ClaimedRewardIds.Add(rewardId);
            WriteClaim();
            Changed?.Invoke();
            return CollectionRewardResult.Success;
        }
        finally
        {
            claimingRewards.Remove(rewardId);
        }
    }
}
