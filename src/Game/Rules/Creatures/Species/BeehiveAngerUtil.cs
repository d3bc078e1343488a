namespace Thornveil;

public static class BeehiveAngerUtil
{
    public const float AngrySpreadLen = 10;

    const float Anger = 1000;

    /// <summary>The wild bees around a hive turn on whoever has dug it out, unless he is dressed as a beekeeper.</summary>
    public static void AgitateNearbyBees(EntityManager entities, Entity digger, Vector2 hiveCenter)
    {
        if (digger.IsNone || entities.HasLocalBuff(digger, BuffId.BeekeeperSuit)) return;
        var wildBees = entities.Query()
            .All<BeeUnitComponent, Position, CreatureThreatData>()
            .None<UnLocalUnitComponent, UnitDisappearComponent, SuitSummonOwner, UnitOwnerComponent>();

        foreach (var bee in wildBees)
        {
            if (Vector2.Distance(entities.Get<Position>(bee).XY, hiveCenter) > AngrySpreadLen) continue;
            var threats = entities.GetList<CreatureThreatData>(bee);
            if (!threats.Exists(threat => threat.entity == digger)) threats.Add(new(digger, Anger));
            foreach (ref var threat in threats)
                if (threat.entity == digger) threat.value = MathF.Max(threat.value, Anger);
        }
    }
}
