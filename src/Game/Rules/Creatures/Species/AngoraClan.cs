using static Thornveil.CreatureIDConst;

namespace ThornveilCreatureSystem;

/// <summary>Frightened angoras and rabbits run to a giant angora, and a giant turns on whoever frightens an angora.</summary>
public static class AngoraClan
{
    /// <summary>It keeps its last leader when no giant stands on the safe side, and only without one runs blindly.</summary>
    public static void RunToLeader(Creature me)
    {
        ref var follow = ref me.Get<FollowGiantAngoraComponent>();
        if (me.Nearest(me.Scene.All(GIANTANGORA), IsOnTheSafeSide) is { IsNone: false } giant) follow.giantAngoraEntity = giant;
        if (follow.giantAngoraEntity.IsNone) Goals.Flee(me);
        else me.HeadFor(Spots.NearestFloor(me, Goals.NearSideOf(me, follow.giantAngoraEntity)));
    }

    /// <summary>Takes over the foe of the nearest angora that has one, or else of the nearest giant.</summary>
    public static void Guard(Creature me)
    {
        if (!me.IsSeen || me.Threats.Count > 0) return;
        var kin = me.Nearest(me.Scene.All(ANGORA), HasAFoe);
        if (kin.IsNone) kin = me.Nearest(me.Scene.All(GIANTANGORA), HasAFoe);

        if (me.Entities.TryGet(kin, out CreatureTargetComponent foe)) me.MindOnly(foe.entity, foe.threatValue);
        else Goals.Stroll(me);
    }

    static readonly UnitPredicate IsOnTheSafeSide = (me, giant) =>
        IsSeen(me, giant) && me.TargetPlace is { } threat && me.PlaceOf(giant) is { } place
        && (threat.X > me.Place.X ? place.X <= me.Place.X : place.X >= me.Place.X);

    static readonly UnitPredicate HasAFoe = (me, kin) =>
        IsSeen(me, kin) && me.Entities.Get<CreatureTargetComponent>(kin).threatValue > 0;

    static bool IsSeen(Creature me, Entity kin) => me.Entities.Has<UnitInAnyPlayerPauseView>(kin);
}
