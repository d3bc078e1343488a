using static Thornveil.CreatureFigure;

namespace ThornveilCreatureSystem;

/// <summary>Begins when it touches its target, and lands in a later frame in which it touches it again.</summary>
public record Bite : Attack
{
    /// <summary>It must stand to begin; it turns to its target and makes no step in that frame.</summary>
    public bool OnFoot { get; init; }

    /// <summary>It plays its attack clip, and the bite waits for that clip's blow.</summary>
    public bool WaitsForClip { get; init; }

    /// <summary>It also bites what it is fleeing from.</summary>
    public bool InAnyState { get; init; }

    /// <summary>1 throws the victim up with full force.</summary>
    public float Lift { get; init; }

    public override bool ClosesIn => true;

    public override void Continue(Creature me)
    {
        if (!me.Has<EasyAttackComponent>()) return;
        if (!me.Target.IsNone && !me.IsBlindTo(me.Target))
        {
            if (!me.TouchesTarget || (WaitsForClip && !me.Has<SpineAnimaOnAttack>())) return;
            me.StrikeTarget(Lift);
            me.Sound(me.Row.AttackAudio);
        }

        me.Remove<EasyAttackComponent>();
        me.Remove<SpineAnimaOnAttack>();
    }

    public override bool Begin(Creature me)
    {
        bool isReady = me.Timers.attackTimer <= 0 && (InAnyState || me.State == CreatureAIStateType.PositiveAttack);
        if (!isReady || me.Has<EasyAttackComponent>() || (OnFoot && !me.IsGrounded) || !me.TouchesTarget) return false;

        me.Timers.attackTimer += me.Row.AttackCD;
        me.Add<EasyAttackComponent>();
        me.Remove<SpineAnimaOnAttack>();
        if (WaitsForClip) me.ActAnew(AnimationType.Attack);
        if (!OnFoot) return false;

        // Otherwise it would run through its target while it winds up, and be seen to strike the air beyond.
        me.Velocity.X = 0;
        me.Face(me.TargetPlace!.Value.X);
        return true;
    }

    /// <summary>It does not strike with its back to its target.</summary>
    public override void Finish(Creature me)
    {
        if (me.Figure.actAnima == AnimationType.Attack && me.TargetPlace is { } target) me.Face(target.X);
    }
}
