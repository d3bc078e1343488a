using static Thornveil.CreatureFigure;

namespace ThornveilCreatureSystem;

/// <summary>Stands, winds up, and strikes its threats in the area in front of it when its clip comes to the blow.</summary>
public record Lash : Attack
{
    /// <summary>It begins only when its target is in this share of the area, so that a small step does not save him.</summary>
    static readonly Vector2 SureShare = new(0.75f, 0.5f);

    public override void Continue(Creature me)
    {
        if (me.Remove<SpineAnimaOnAttack>() && !me.Target.IsNone && !me.IsBlindTo(me.Target))
            me.StrikeArea(me.AreaAhead(me.Row.AttackRectSize), TargetType.PlayerTeamAndHaveThreat);
    }

    public override bool Begin(Creature me)
    {
        if (!me.IsGrounded) return false;
        if (me.Timers.attackTimer <= 0 && IsFreeToAttack(me) && me.TargetBox is { } target)
        {
            me.Face(target.Center.X);
            if (me.AreaAhead(me.Row.AttackRectSize * SureShare).Touches(target)) WindUp(me);
        }

        return me.Figure.actAnima == AnimationType.Attack;
    }

    protected static bool IsFreeToAttack(Creature me) =>
        me.State == CreatureAIStateType.PositiveAttack && me.Figure.actAnima == AnimationType.None && !me.IsBlindTo(me.Target);

    static void WindUp(Creature me)
    {
        me.Timers.attackTimer += me.Row.AttackCD;
        me.ActAnew(AnimationType.Attack);
        me.Loop(AnimationType.Idle);
    }
}
