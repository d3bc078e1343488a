using static Thornveil.CreatureFigure;
using static Thornveil.CreatureIDConst;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

public static partial class Bestiary
{
    static CoverWalker AlpacaGait => new() { HurriesIn = PositiveEscape, LinesUpSlowlyToTheLeft = true };

    static Species Alpaca => new()
    {
        Ids = [ALPACA, BROWNALPACA],
        Threat = new() { Anger = PositiveEscape },
        Mind = Mind.OnFoot with { WhenFleeing = Goals.FleeOnThreatsLevel },
        Gait = AlpacaGait,
        SleepsUnseen = true,
    };

    static Species ElementalAlpaca => Alpaca with
    {
        Ids = [ICE_ALPACA, LAVA_ALPACA, STONE_ALPACA],
        Gait = AlpacaGait with { LiningUpLoop = AnimationType.Idle },
    };
}
