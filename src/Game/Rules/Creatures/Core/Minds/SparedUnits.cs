using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

public static class CreatureThreatUtil
{
    /// <summary>It cannot be hurt, has only just come back to life, or sleeps while it is ridden: no creature minds it.</summary>
    public static bool IsSpared(EntityManager entities, Entity unit) =>
        entities.Has<UnitInvincibleComponent>(unit) || entities.Has<ReviveGraceComponent>(unit) || entities.Has<Disabled>(unit);

    /// <summary>For one whose target is gone. False when it was calm, or runs headlong and does not stop for that.</summary>
    public static bool ResetAttackAiState(ref CreatureAIStateType state)
    {
        if (state is not (PassiveAttack or PositiveAttack or PositiveEscape)) return false;
        state = Idle;
        return true;
    }
}

/// <summary>Takes the spared off all lists of threats, and calms those who were after them.</summary>
[In<CreatureGroup>, After<CreatureScene>, Before<CreatureAIGroup>]
public sealed class CreatureCleanInvincibleThreatSystem : CreatureSystem
{
    protected override void OnUpdate()
    {
        foreach (var me in Scene.Acting)
        {
            var threats = me.Threats;
            for (int index = threats.Count - 1; index >= 0; index--)
                if (CreatureThreatUtil.IsSpared(Entities, threats[index].entity)) threats.RemoveAt(index);
            if (!me.Target.IsNone && CreatureThreatUtil.IsSpared(Entities, me.Target)) DropTarget(me);
        }
    }

    void DropTarget(Creature me)
    {
        bool hasCalmedDown = CreatureThreatUtil.ResetAttackAiState(ref me.State);
        if (hasCalmedDown && Entities.Has<UnitInvincibleComponent>(me.Target)) me.Path.Clear();
        me.Get<CreatureTargetComponent>() = default;
    }
}
