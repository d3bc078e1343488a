using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

public static class CreatureThreatUtil
{
    /// <summary>It cannot be hurt, has only just come back to life, or sleeps while it is ridden: no creature minds it.</summary>
    public static bool IsSpared(EntityManager entities, Entity unit) =>
        entities.Has<UnitInvincibleComponent>(unit) || entities.Has<ReviveGraceComponent>(unit) || entities.Has<Disabled>(unit);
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
        if (me.State is PassiveAttack or PositiveAttack or PositiveEscape)
        {
            me.State = Idle;
            if (Entities.Has<UnitInvincibleComponent>(me.Target)) me.Path.Clear();
        }

        me.Get<CreatureTargetComponent>() = default;
    }
}
