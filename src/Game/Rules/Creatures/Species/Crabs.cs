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
        Threat = ThreatRule.Fearless with { Then = ForgetDeadCreatures },
        Mind = Mind.OnFoot with { First = CrabShell.StayInside, WhenFleeing = null },
        Hurt = new() { Damage = DamageForm.Floored, Armor = CrabShell.Absorb, Grudge = CrabShell.HideOrFight },
        Attack = new Bite { OnFoot = true, WaitsForClip = true },
        Gait = CrabGait,
        Liquid = LiquidRule.Showing(AnimationType.Walk),
        Hides = CrabShell.Hides,
    };

    static Species GiantHermitCrab => HermitCrab with
    {
        Ids = [GIANT_HERMITCRAB],
        Threat = new() { Fear = PassiveEscape, Then = HermitCrab.Threat.Then + GiantHermitCrabCombat.FightOrFlee },
        Mind = Mind.OnFoot with { WhenFleeing = Goals.FleeOnThreatsLevel },
        Hurt = new() { Armor = GiantHermitCrabCombat.Absorb, ShrugsOff = me => GiantHermitCrabCombat.IsHiding(me.Figure) },
        Gait = CrabGait with { AlsoHurriesIn = PassiveEscape },
        Hides = GiantHermitCrabCombat.Hides,
    };

    /// <summary>A dead player is not forgotten.</summary>
    static void ForgetDeadCreatures(Creature me)
    {
        var threats = me.Threats;
        for (int index = threats.Count - 1; index >= 0; index--)
        {
            if (!me.Entities.TryGet(threats[index].entity, out CreatureInfomationComponent foe) || foe.hp > 0) continue;
            threats.RemoveAt(index);
            me.State = Idle;
        }
    }
}
