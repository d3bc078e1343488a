using static Thornveil.CreatureFigure;
using static Thornveil.CreatureIDConst;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

public static partial class Bestiary
{
    static Species Angora => new()
    {
        Ids = [ANGORA, FORTUNE_BROCADE_RABBIT],
        Threat = new() { Anger = PositiveEscape },
        Mind = Mind.OnFoot with { WhenAttacking = null, WhenFleeing = AngoraClan.RunToLeader },
        Hurt = new() { Damage = DamageFormula.Raw, IgnoresHolds = true },
        Gait = new BandWalker { Band = 0.9f, Climb = Leaps.UpAndOver, FeelsSpeedFactor = false },
        Liquid = new() { FleeingLoop = AnimationType.Walk },
    };

    static Species GiantAngora => new()
    {
        Ids = [GIANTANGORA],
        Threat = ThreatRule.Fearless,
        Mind = Mind.Pursuer with { WhenWandering = AngoraClan.Guard },
        Attack = new Pounce { Lift = 1 },
        Gait = new BandWalker { Band = 0.1f, Climb = Leaps.SteeplyUp, HurriedLoop = AnimationType.Walk },
        Liquid = LiquidRule.Bobbing,
        WhenUnseen = Unseen.Recover,
    };
}

/// <summary>Leaps at its target from any distance, and hurts it when it next touches it without rising.</summary>
public sealed record Pounce : Bite
{
    const float BeyondTheTarget = 1, AboveTheTarget = 1, ExtraHeight = 1.5f;

    /// <summary>The square of its upward speed for each tile of that height: it rises half as high again.</summary>
    const float Spring = 29.4f;

    public override void Continue(Creature me)
    {
        if (me.Velocity.Y <= 0 && !me.Target.IsNone) base.Continue(me);
    }

    public override bool Begin(Creature me)
    {
        if (!me.IsGrounded || me.State != PositiveAttack || me.Timers.attackTimer > 0) return false;
        if (me.TargetPlace is not { } target) return false;

        me.Face(target.X);
        var way = target + new Vector2(me.Figure.faceLeft ? -BeyondTheTarget : BeyondTheTarget, AboveTheTarget) - me.Place;
        float height = MathF.Abs(way.Y) + ExtraHeight;
        me.Velocity = new(way.X / height, MathF.Sqrt(Spring * height));
        me.Path.Clear();
        me.Timers.attackTimer += me.Row.AttackCD;
        me.Add<EasyAttackComponent>();
        me.Loop(AnimationType.Walk);
        return true;
    }
}
