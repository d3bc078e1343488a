namespace Thornveil;

/// <summary>For what happens to any unit, and counts only when it is the local player.</summary>
public static class AchievementEventBridge
{
    public static void ReportBuffApplied(EntityManager entities, Entity unit, uint buffId)
    {
        if (entities.Has<PlayerUnitComponent>(unit) && !entities.Has<UnLocalUnitComponent>(unit))
            AchievementService.Instance.Report(AchievementConditionType.TriggerBuff, (int)buffId);
    }
}
