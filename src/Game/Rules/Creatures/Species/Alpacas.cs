using static Thornveil.CreatureFigure;
using static Thornveil.CreatureIDConst;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

public static partial class Bestiary
{
    static CellCoveringWalker AlpacaGait => new() { HurriesIn = PositiveEscape, LinesUpSlowly = true };

    static Species Alpaca => new()
    {
        Ids = [ALPACA, BROWNALPACA],
        Threat = new() { Anger = PositiveEscape },
        Gait = AlpacaGait,
        SleepsUnseen = true,
    };

    static Species ElementalAlpaca => Alpaca with
    {
        Ids = [ICE_ALPACA, LAVA_ALPACA, STONE_ALPACA],
        Gait = AlpacaGait with { LiningUpLoop = AnimationType.Idle },
    };

    static Species FlyingAlpaca => ElementalAlpaca with
    {
        Ids = [FLY_ALPACA],
        Mind = new() { First = StayWhereLeft, StopsInLiquid = false, WhenWandering = me => me.State = Idle, WhenFleeing = null },
    };

    /// <summary>It picks no goal: when it is pushed it only walks back to where it last rested.</summary>
    static bool StayWhereLeft(Creature me)
    {
        if (me.IsInLiquid || (me.IsGrounded && me.Path.Count == 0 && !me.WantsPath)) me.Goal = me.Cell;
        return false;
    }
}
