using static Thornveil.CreatureFigure;
using static Thornveil.CreatureIDConst;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

public static partial class Bestiary
{
    static Species Hyena => new()
    {
        Ids = [HYENA],
        Threat = ThreatRule.Fearless,
        Mind = Mind.Pursuer,
        Attack = new HyenaLeap(),
        Gait = new CellCoveringWalker
        {
            HurriedLoop = AnimationType.Walk,
            LiningUpLoop = AnimationType.Idle,
            DropFeelsSpeedFactor = true,
        },
        Liquid = LiquidRule.Showing(AnimationType.Walk),
    };

    static Species OnionMonster => Hyena with
    {
        Ids = [ONIONMONSTER],
        Mind = Mind.Pursuer with { StopsInLiquid = false },
        Hurt = new() { HasVoice = false },
        Attack = new OnionHook(),
        Liquid = LiquidRule.Showing(AnimationType.Walk) with { KeepsPath = true },
    };

    /// <summary>His blink is a skill in his row of the creature table.</summary>
    static Species DarkAlpacaRider => new()
    {
        Ids = [DARK_ALPACA_RIDER],
        Threat = new() { Fear = PassiveEscape, NoticesPlayers = true },
        Attack = new Bite { OnFoot = true, WaitsForClip = true, InAnyState = true },
        Gait = new BandWalker { Band = 0.8f, BoundsOntoLedges = true, HurriedLoop = AnimationType.Walk },
    };
}
