using static Thornveil.CreatureFigure;
using static Thornveil.CreatureIDConst;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

// Hawks hunt bats, falcons and angoras, falcons hunt bats, bats hunt bees, and bees hunt onion monsters.
public static partial class Bestiary
{
    static Species Winged => new()
    {
        Threat = new() { Fear = PassiveEscape },
        Mind = Mind.Aloft,
        Hurt = new() { Flinches = false },
        Attack = new Bite(),
        Gait = new Flyer(),
        Liquid = LiquidRule.Fluttering,
        WhenUnseen = Unseen.Recover,
    };

    static Species Falcon => Winged with
    {
        Ids = [FALCON, GIANT_FALCON],
        Mind = Mind.Aloft with { WhenWandering = me => Goals.HuntOrRoam(me, me.NearestSeen(BAT)) },
        Burst = DeathBurst.FalconFeathers,
    };

    static Species Hawk => Winged with
    {
        Ids = [HAWK, GIANT_HAWK],
        Mind = Mind.Aloft with { First = HawkHunt.ShyFromGiantAngora, WhenWandering = HawkHunt.PickPrey },
        Hurt = Winged.Hurt with { IsSafeWhileHeld = true },
        Gait = new Flyer { SetsGravity = false },
        Liquid = LiquidRule.Fluttering with { SetsGravity = false, First = HawkHunt.FreezeWhileHeld },
        Burst = DeathBurst.HawkFeathers,
    };

    static Species Bat => Winged with
    {
        Ids = [BAT],
        Mind = Mind.Aloft with { WhenWandering = BatRoost.HuntOrRoost },
        Hurt = Winged.Hurt with { Grudge = Grudges.Fearing(FALCON, HAWK) },
        Gait = new BatRoost(),
        WhenUnseen = Unseen.RecoverIfHurt,
    };

    static Species Bee => Winged with
    {
        Ids = [BEE],
        Threat = Winged.Threat with { BlindTo = BuffId.BeekeeperSuit, OwnedIgnoresRange = true },
        Mind = Mind.Aloft with { StopsInLiquid = false, WhenWandering = BeeSwarm.HuntOrCircleHive },
        Hurt = Winged.Hurt with { Grudge = BeeSwarm.FleeOrAlarmSwarm },
        Liquid = LiquidRule.Fluttering with { Flinches = true },
    };

    static Species Ghost => Winged with
    {
        Ids = [GHOST],
        Threat = Winged.Threat with { OwnedIgnoresRange = true },
        Mind = Mind.Aloft with
        {
            WhenWandering = me => Goals.HuntOrRoam(me, me.IsOwned ? Entity.None : me.Nearest(me.Scene.Players)),
        },
        Hurt = new(),
        Attack = new GhostShot { YieldsToSkill = true },
        Liquid = LiquidRule.Fluttering with { Flinches = true, StunnedLoop = AnimationType.Fly },
        DeadLoop = AnimationType.Die,
        ShunsDaylight = true,
    };

    static Species WhiteGhost => Ghost with
    {
        Ids = [GHOST_WHITE],
        Hurt = Winged.Hurt,
        Attack = new GhostShot(),
        Gait = new Flyer { StunnedLoop = AnimationType.Die },
    };
}
