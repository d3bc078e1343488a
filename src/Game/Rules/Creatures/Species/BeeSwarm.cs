using static Thornveil.CreatureIDConst;

namespace ThornveilCreatureSystem;

/// <summary>Bees keep to their hive, and whoever hits one of them has hit them all.</summary>
public static class BeeSwarm
{
    const int HiveRange = 2;

    public static void HuntOrCircleHive(Creature me)
    {
        if (!me.IsOwned)
        {
            if (!me.IsSeen) me.Threats.Clear();
            else if (me.Hunt(me.NearestSeen(ONIONMONSTER))) return;
        }

        if (me.Path.Count > 0) return;
        var hive = me.Scene.Grid[me.Entities.GetOrDefault<CreatureNestTileComponent>(me.Entity).entity];
        me.HeadFor(hive.Exists
            ? Spots.RandomOpen(me.Scene, new(hive.I, hive.J), HiveRange)
            : Spots.RandomOpen(me.Scene, me.Cell, Goals.WanderRange));
    }

    public static void FleeOrAlarmSwarm(Creature me, Entity attacker, float dealt)
    {
        if (!me.Entities.Has<UnitTypeComponent>(attacker)) return;
        if (me.Entities.UnitIndex(attacker) is FROG or BAT)
        {
            me.AddThreat(attacker, sign: -1);
            return;
        }

        foreach (var other in me.Scene.Acting)
            if (IsOfOneSwarm(me, other)) other.AddThreat(attacker);
    }

    /// <summary>The summoned, those of hives and the homeless each stand up for their own.</summary>
    static bool IsOfOneSwarm(Creature me, Creature other) =>
        other.Row.Id == BEE && other.IsSeen == me.IsSeen && other.IsOwned == me.IsOwned
        && other.Has<CreatureNestTileComponent>() == me.Has<CreatureNestTileComponent>();
}
