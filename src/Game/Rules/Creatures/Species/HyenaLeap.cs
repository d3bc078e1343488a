using static Thornveil.CreatureFigure;

namespace ThornveilCreatureSystem;

/// <summary>Leaps at a target in reach, and bites when it next touches it, in the air or long after it has landed.</summary>
public sealed record HyenaLeap : Bite
{
    const float BeyondTheTarget = 1;

    public override bool Begin(Creature me)
    {
        if (!me.IsGrounded || me.State != CreatureAIStateType.PositiveAttack || me.Timers.attackTimer > 0) return false;
        if (me.Has<EasyAttackComponent>() || me.TargetBox is not { } target) return false;
        me.Face(target.Center.X);
        var reach = me.AreaAhead(me.Row.AttackRectSize);
        if (!reach.Touches(target)) return false;

        var start = me.Place + new Vector2(0, (target.Top - reach.Bottom) / 2);
        var end = me.TargetPlace!.Value + new Vector2(me.Figure.faceLeft ? -BeyondTheTarget : BeyondTheTarget, 0);
        me.Velocity = Leaps.Up(end - start);
        me.Timers.attackTimer += me.Row.AttackCD;
        me.Add<EasyAttackComponent>();
        me.Loop(AnimationType.Walk);
        return true;
    }
}
