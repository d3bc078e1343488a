namespace ThornveilCreatureSystem;

/// <summary>Hurts its threats at once, when its target has come into the inner half of its body.</summary>
public record Crush : Attack
{
    public override bool ClosesIn => true;

    public override Rect ContactBox(Creature me) => Rect.FromCenter(me.Box.Center, me.Box.Size / 2);

    public override bool Begin(Creature me)
    {
        if (me.IsGrounded) TryStrike(me);
        return false;
    }

    protected bool TryStrike(Creature me)
    {
        if (me.Timers.attackTimer > 0 || me.State != CreatureAIStateType.PositiveAttack) return false;
        if (me.TargetBox is not { } target || !ContactBox(me).Touches(target)) return false;
        me.StrikeArea(me.Box, TargetType.PlayerTeamAndHaveThreat);
        me.Timers.attackTimer += me.Row.AttackCD;
        return true;
    }
}
