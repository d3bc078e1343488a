using static Thornveil.CreatureFigure;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

/// <summary>A light blow sends a hermit crab into its shell; a heavy one, or one that leaves it weak, makes it fight.</summary>
public static class CrabShell
{
    const float SecondsInside = 10, StrongestBlowAbsorbed = 100, HeavyBlow = 0.1f, LowHealth = 0.3f;

    public static void HideOrFight(Creature me, Entity attacker, float dealt)
    {
        if (dealt / me.Row.Hp > HeavyBlow || me.Vitals.hp / me.Row.Hp <= LowHealth) me.AddThreat(attacker);
        else if (me.State != PositiveAttack)
        {
            me.Timers.avoidTimer = SecondsInside;
            me.Act(AnimationType.Hide);
        }
    }

    public static bool StayInside(Creature me)
    {
        if (me.IsGrounded && me.Timers.avoidTimer > 0) me.State = PassiveAvoid;
        return false;
    }

    public static float? Absorb(Creature me, float damage) =>
        me.State == PassiveAvoid && !me.IsInLiquid && damage <= StrongestBlowAbsorbed ? 0 : null;

    public static bool Hides(Creature me)
    {
        if (me.State == PassiveAvoid) me.Loop(AnimationType.Hided);
        return me.State == PassiveAvoid;
    }
}

/// <summary>The giant's shell softens every blow. Badly hurt it runs, and when it is caught it withdraws for good.</summary>
public static class GiantHermitCrabCombat
{
    public const float LowHpRatio = 0.25f, TooCloseDistance = 3.5f, NormalDefence = 3, HideDefence = 9;
    const float MinDefendFactor = 0.01f;

    public static bool IsHiding(CreatureSpineComponent figure) =>
        figure.loopAnima == AnimationType.Hided || figure.actAnima == AnimationType.Hide;

    public static bool IsLowHp(CreatureInfomationComponent vitals) => vitals.hp > 0 && vitals.hp < vitals.hpMax * LowHpRatio;

    public static float CalcInjured(float damage, bool hiding, float defendFactor)
    {
        float divisor = (hiding ? HideDefence : NormalDefence) * MathF.Max(defendFactor, MinDefendFactor);
        return damage <= 0 ? 0 : MathF.Max(MathF.Round(damage / divisor), 1);
    }

    public static float? Absorb(Creature me, float damage) =>
        CalcInjured(damage, IsHiding(me.Figure), me.IsInLiquid ? 1 : me.Get<UnitDefendFactorCpt>().value);

    public static void FightOrFlee(Creature me)
    {
        if (!me.Target.IsNone) me.State = IsLowHp(me.Vitals) ? PassiveEscape : PositiveAttack;
    }

    public static bool Hides(Creature me)
    {
        if (IsLowHp(me.Vitals) && me.DistanceTo(me.Target) <= TooCloseDistance)
        {
            if (!IsHiding(me.Figure)) me.Act(AnimationType.Hide);
            me.Face(me.TargetPlace!.Value.X);
        }

        bool isHiding = IsHiding(me.Figure);
        me.Vitals.def = 1 - 1 / (isHiding ? HideDefence : NormalDefence);
        if (!isHiding) return false;
        me.Loop(AnimationType.Hided);
        me.Velocity.X = 0;
        return true;
    }
}
