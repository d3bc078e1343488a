using static Thornveil.CreatureIDConst;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

public static partial class Bestiary
{
    static Species Ostrich => new()
    {
        Ids = [OSTRICH],
        Threat = new() { Fear = PassiveEscape, Then = ThreatRule.ForgetDeadCreatures },
        Mind = Mind.OnFoot with { First = OstrichPeck.GiveUpHiddenPrey, WhenWandering = OstrichPeck.LookForCrabs },
        Hurt = new() { Damage = DamageFormula.Floored, Grudge = Grudges.AngerOrFlight },
        Attack = new OstrichPeck { OnFoot = true, WaitsForClip = true },
        Gait = new BandWalker { Band = 0.3f, DropFeelsSpeedFactor = true },
        WhenUnseen = Unseen.Recover,
    };

    static Species TreeSpirit => new()
    {
        Ids = [TREESPIRIT],
        Threat = new() { Fear = PassiveEscape, OwnedIgnoresRange = true },
        Hurt = new() { Damage = DamageFormula.Floored },
        Attack = new Bite { OnFoot = true, WaitsForClip = true, InAnyState = true },
        Gait = new BandWalker { Band = 0.5f, DropFeelsSpeedFactor = true },
        WhenUnseen = Unseen.Recover,
    };
}
