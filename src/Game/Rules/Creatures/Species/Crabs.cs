using static Thornveil.CreatureFigure;
using static Thornveil.CreatureIDConst;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

public static partial class Bestiary
{
    static BandWalker CrabGait => new() { Band = 0.6f, Climb = Leaps.UpAndOver, HurriedLoop = AnimationType.Walk };

    static Species HermitCrab => new()
    {
        Ids = [HERMITCRAB],
        Threat = ThreatRule.Fearless with { Then = ThreatRule.ForgetDeadCreatures },
        Mind = Mind.OnFoot with { First = CrabShell.StayInside, WhenFleeing = null },
        Hurt = new() { Damage = DamageFormula.Floored, Armor = CrabShell.Absorb, Grudge = CrabShell.HideOrFight },
        Attack = new Bite { OnFoot = true, WaitsForClip = true },
        Gait = CrabGait,
        Liquid = LiquidRule.Showing(AnimationType.Walk),
        Hides = CrabShell.Hides,
    };

    static Species GiantHermitCrab => HermitCrab with
    {
        Ids = [GIANT_HERMITCRAB],
        Threat = new() { Fear = PassiveEscape, Then = HermitCrab.Threat.Then + GiantHermitCrabCombat.FightOrFlee },
        Mind = Mind.OnFoot,
        Hurt = new() { Armor = GiantHermitCrabCombat.Absorb, ShrugsOff = me => GiantHermitCrabCombat.IsHiding(me.Figure) },
        Gait = CrabGait with { AlsoHurriesIn = PassiveEscape },
        Hides = GiantHermitCrabCombat.Hides,
    };
}
