using static Thornveil.CreatureFigure;
using static Thornveil.CreatureIDConst;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

public static partial class Bestiary
{
    static Species Wraith => Winged with
    {
        Ids = [WRAITH, WRAITH_DARK],
        Mind = Mind.Aloft with { WhenWandering = me => Goals.HuntOrRoam(me, me.Nearest(me.Scene.Players)) },
        Hurt = new() { Damage = DamageFormula.Floored, Flinches = false },
        Attack = new WraithClaw { WaitsForClip = true },
        Gait = new Flyer { StunnedLoop = AnimationType.Injure_Back },
        Liquid = LiquidRule.Fluttering with { Flinches = true, StunnedLoop = AnimationType.Fly },
        DeadLoop = AnimationType.Die,
        ShunsDaylight = true,
    };
}

/// <summary>A blow that has found nobody by the end of its cooldown is struck anew.</summary>
public sealed record WraithClaw : Bite
{
    public override bool Begin(Creature me)
    {
        if (!me.Has<EasyAttackComponent>()) return base.Begin(me);
        if (me.Timers.attackTimer > 0 || me.State != PositiveAttack) return false;
        if (!me.Remove<SpineAnimaOnAttack>() && me.TouchesTarget) me.Act(AnimationType.Attack);
        return false;
    }
}
