using static Thornveil.CreatureFigure;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

/// <summary>
/// Strikes the area in front of it, without a wind-up. A wild one hits any player in reach, a summoned one its threats.
/// </summary>
public sealed record Swipe : Attack
{
    public const float MeleeReach = 1.6f;

    public override bool ClosesIn => true;

    public override bool Begin(Creature me)
    {
        if (me.Timers.attackTimer > 0 || me.State is not (PassiveAttack or PositiveAttack)) return false;
        bool reachesTarget = me.TouchesTarget || me.DistanceTo(me.Target) <= MeleeReach;
        if (!reachesTarget && (me.IsOwned || me.Nearest(me.Scene.Players, IsInReach).IsNone)) return false;

        me.Path.Clear();
        var victim = me.PlaceOf(me.Nearest(me.Scene.Players, IsTouched)) ?? me.TargetPlace;
        if (victim is { } place) me.Face(place.X);
        me.StrikeArea(me.AreaAhead(me.Row.AttackRectSize), me.IsOwned ? TargetType.HaveThreat : TargetType.PlayerTeam);
        me.Act(AnimationType.Attack);
        me.Sound(me.Row.AttackAudio);
        me.Timers.attackTimer += me.Row.AttackCD;
        return false;
    }

    /// <summary>A summon does not turn round to the owner who stands in it.</summary>
    static readonly UnitPredicate IsTouched = (me, player) => !me.IsOwned && me.Box.Touches(me.Entities.UnitBox(player));

    static readonly UnitPredicate IsInReach = (me, player) =>
        !me.Entities.Has<UnitInvincibleComponent>(player)
        && (IsTouched(me, player) || Vector2.Distance(me.Place, me.Entities.UnitBox(player).Center) <= MeleeReach);
}
