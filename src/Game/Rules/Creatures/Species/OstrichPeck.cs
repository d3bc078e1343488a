using static Thornveil.CreatureFigure;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

/// <summary>An ostrich hunts the hermit crabs that are out of their shells. Its peck can miss; then it pecks again.</summary>
public sealed record OstrichPeck : Bite
{
    /// <summary>It wanders only for this one decision, and then idles until its mood changes again.</summary>
    public static void LookForCrabs(Creature me)
    {
        var crab = me.Nearest(me.Scene.All(CreatureIDConst.HERMITCRAB), IsOutInSight);
        if (!crab.IsNone && me.Timers.truceTimer == 0) me.Threats.Add(new(crab, Creature.FreshThreat));
        Goals.Stroll(me);
        me.State = Idle;
    }

    public static bool GiveUpHiddenPrey(Creature me)
    {
        if (!me.IsGrounded) return false;
        var threats = me.Threats;
        int before = threats.Count;
        for (int index = before - 1; index >= 0; index--)
            if (IsInItsShell(me, threats[index].entity)) threats.RemoveAt(index);
        return threats.Count < before;
    }

    public override void Continue(Creature me)
    {
        base.Continue(me);
        me.Remove<SpineAnimaOnAttack>();
    }

    public override bool Begin(Creature me)
    {
        if (me.State != PositiveAttack || !me.IsGrounded || me.TargetPlace is not { } prey) return false;
        me.Face(prey.X);

        bool hasMissed = me.Has<EasyAttackComponent>() && me.Timers.attackTimer <= 0;
        if (!hasMissed || !me.TouchesTarget) return base.Begin(me);
        me.Act(AnimationType.Attack);
        me.Velocity.X = 0;
        return true;
    }

    static readonly UnitPredicate IsOutInSight = (me, crab) => Creature.IsInSight(me, crab) && !IsInItsShell(me, crab);

    static bool IsInItsShell(Creature me, Entity unit) =>
        me.Entities.Has<HermitCrabUnitComponent>(unit) && me.Entities.Get<CreatureAIState>(unit).aiState == PassiveAvoid;
}
