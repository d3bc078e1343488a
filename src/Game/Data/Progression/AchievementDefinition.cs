namespace Thornveil;

/// <summary>What a condition of an achievement counts.</summary>
public enum AchievementConditionType
{
    CraftItem = 1, SmeltItem, OwnItem, ObtainItem, EquipItem, PlaceItem, KillCreature, CompleteQuest,
    LearnMagicCount, OwnMagicLevel, ChargeMagic, TriggerBuff, RideCreature, ValidRoom, DigTile,
}

/// <param name="Sort">Its place in the list, and its number on the publisher's channel.</param>
/// <param name="Hidden">It keeps its name and its conditions to itself until it is unlocked.</param>
/// <param name="Reward">One item and its count: "101:2".</param>
public sealed record AchievementDefinition(
    int Id, int Sort, string Name, string Desc, string ConditionDesc, string IconAtlas, string Icon, bool Hidden, string Reward)
{
    public static AchievementDefinition Parse(LooseRow row) => new(
        row.Int("id"), row.Int("sort"), row.Text("name"), row.Text("desc"), row.Text("conditionDesc"),
        row.Text("iconAtlas"), row.Text("icon"), row.Flag("isHidden"), row.Text("reward"));

    public bool TryGetReward(out ItemAmount reward)
    {
        int?[] numbers = [.. Reward.Split(Reward.Contains(':') ? ':' : ',').Select(LooseRow.ToInt)];
        reward = numbers is [> 0 and int itemId, > 0 and int count] ? new(itemId, count) : default;
        return reward != default;
    }
}

/// <param name="TargetIds">A report for any of them counts. The target 0 makes an aggregate, which counts every target.</param>
/// <param name="CurrentValue">A reported number replaces the value instead of being added.</param>
public sealed record AchievementConditionDefinition(
    int Id, int AchievementId, AchievementConditionType Type, int[] TargetIds, int RequiredCount, bool CurrentValue)
{
    public static AchievementConditionDefinition Parse(LooseRow row) => new(
        row.Int("id"), row.Int("achievementId"), (AchievementConditionType)row.Int("type"),
        [.. row.Ints("targetIds", "|,;，；").Prepend(row.Int("targetId")).Distinct()],
        Math.Max(1, row.Int("requiredCount")), row.Flag("currentValue"));
}
