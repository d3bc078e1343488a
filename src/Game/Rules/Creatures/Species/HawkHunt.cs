using static Thornveil.CreatureFigure;
using static Thornveil.CreatureIDConst;

namespace ThornveilCreatureSystem;

/// <summary>A hawk takes a player only when there is nothing better to eat, and keeps clear of giant angoras.</summary>
public static class HawkHunt
{
    const float ShyWithin = 3;

    /// <summary>The best first, however far away it is.</summary>
    static ReadOnlySpan<int> Prey => [BAT, FALCON, ANGORA];

    public static bool ShyFromGiantAngora(Creature me)
    {
        if (me.State == CreatureAIStateType.PassiveEscape) return false;
        foreach (var giant in me.Scene.All(GIANTANGORA))
        {
            if (me.DistanceTo(giant) > ShyWithin || !Creature.IsInSight(me, giant)) continue;
            me.MindOnly(giant, -Creature.FreshThreat);
            me.WantsPath = true;
            return true;
        }

        return false;
    }

    public static void PickPrey(Creature me)
    {
        me.Threats.Clear();
        Goals.HuntOrRoam(me, BestPrey(me));
    }

    /// <summary>In liquid, a buff that stuns it also keeps it in place and from all harm.</summary>
    public static bool FreezeWhileHeld(Creature me)
    {
        if (!me.IsHeld) return false;
        me.Entities.GetList<UnitBeAttackBufferData>(me.Entity).Clear();
        me.Velocity = default;
        me.Loop(AnimationType.Fly);
        return true;
    }

    static Entity BestPrey(Creature me)
    {
        foreach (int kind in Prey)
            if (me.NearestSeen(kind) is { IsNone: false } prey) return prey;
        return me.Nearest(me.Scene.Players);
    }
}
