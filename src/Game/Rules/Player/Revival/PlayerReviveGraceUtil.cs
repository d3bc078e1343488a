using ThornveilCreatureSystem;

namespace Thornveil;

/// <summary>For a few seconds after his revival nothing hurts a player, and the creatures forget him.</summary>
public static class PlayerReviveGraceUtil
{
    public const float Duration = 5;

    public static void Apply(EntityManager entities, Entity player)
    {
        if (!entities.Exists(player)) return;
        entities.Add(player, new ReviveGraceComponent(Duration));
        ClearThreatAndTargetsAgainst(entities, player);
    }

    public static void ClearThreatAndTargetsAgainst(EntityManager entities, Entity player)
    {
        foreach (var creature in entities.Query().All<CreatureThreatData>())
            entities.GetList<CreatureThreatData>(creature).RemoveAll(threat => threat.entity == player);

        foreach (var creature in entities.Query().All<CreatureTargetComponent, CreatureAIState>())
        {
            ref var target = ref entities.Get<CreatureTargetComponent>(creature);
            if (target.entity != player) continue;
            target = default;
            CreatureThreatUtil.ResetAttackAiState(ref entities.Get<CreatureAIState>(creature).aiState);
        }
    }
}
