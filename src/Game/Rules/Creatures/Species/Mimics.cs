using static Thornveil.CreatureFigure;
using static Thornveil.CreatureIDConst;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace ThornveilCreatureSystem;

public static partial class Bestiary
{
    const float MimicWakeRadius = 1.5f, MimicWakeThreat = 100;

    static Species Mimic => new()
    {
        Ids = [GREEDYCHEST, ICE_CHEST, STONE_CHEST, LAVA_CHEST],
        Threat = new() { Fear = PassiveEscape, ForgetsWhoLeaves = true },
        Mind = Mind.OnFoot with { WhenWandering = LieInWait },
        Attack = new Bite { OnFoot = true, WaitsForClip = true, InAnyState = true },
        Gait = new BandWalker
        {
            Band = 0.8f,
            BoundsOntoLedges = true,
            HurriedLoop = AnimationType.Walk,
            RestingLoop = AnimationType.Hided,
        },
        Liquid = LiquidRule.Showing(AnimationType.Walk),
        WhenUnseen = Unseen.RecoverAndHide,
    };

    /// <summary>While others would wander it watches; while they would idle it sleeps, and can be walked past.</summary>
    static void LieInWait(Creature me)
    {
        var player = me.Nearest(me.Scene.Players);
        if (me.DistanceTo(player) <= MimicWakeRadius) me.MindOnly(player, MimicWakeThreat);
    }
}
