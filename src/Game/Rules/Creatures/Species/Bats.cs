using static Thornveil.CreatureIDConst;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

public static partial class Bestiary
{
    static Species Bat => new()
    {
        Ids = [BAT],
        Threat = new() { Fear = PassiveEscape },
        Mind = Mind.Aloft with { WhenWandering = BatRoost.HuntOrRoost },
        Hurt = new() { Flinches = false, Grudge = Grudges.Fearing(FALCON, HAWK) },
        Attack = new Bite(),
        Gait = new BatRoost { Band = 0.2f, Trim = Trim.Bottom },
        Liquid = LiquidRule.Fluttering,
        WhenUnseen = Unseen.RecoverIfHurt,
    };
}
