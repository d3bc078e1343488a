using ThornveilUnitSystem;
using static Thornveil.CreatureIDConst;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

public static partial class Bestiary
{
    static Species Piranha => new()
    {
        Ids = [PIRANHA],
        Threat = new() { Fear = PassiveEscape },
        Mind = Mind.Aloft with
        {
            StopsInLiquid = false,
            WhenWandering = me => Goals.HuntOrRoam(me, me.Nearest(me.Scene.Players, IsSwimming)),
        },
        Hurt = new() { Damage = DamageFormula.Floored, Flinches = false },
        Attack = new Bite(),
        Gait = new Swimmer(),
        Liquid = null,
        WhenUnseen = Unseen.Recover,
    };

    static Species DragonFish => Piranha with
    {
        Ids = [DRAGONFISH, GIANT_DRAGONFISH],
        Mind = Piranha.Mind with { WhenWandering = me => Goals.HuntOrRoam(me, me.Nearest(me.Scene.Players)) },
        Hurt = new() { Damage = DamageFormula.Raw, Flinches = false, IgnoresHolds = true },
        Attack = new Bite { FeelsAttackFactor = false },
        Gait = new Swimmer { FeelsSpeedFactor = false },
    };

    /// <summary>Asked of the water, as physics tells nothing of a guest's copy.</summary>
    static readonly UnitPredicate IsSwimming = (me, unit) => Immersion.Covers(me.Entities.UnitBox(unit).Center, me.Scene.Grid);
}
