using static Thornveil.CreatureFigure;
using static Thornveil.CreatureIDConst;

namespace ThornveilCreatureSystem;

public static partial class Bestiary
{
    static Species Skeleton => new()
    {
        Ids = [SKELETON],
        Threat = new() { OwnedIgnoresRange = true, NoticesPlayers = true, CalmsUnseen = true },
        Mind = Mind.OnFoot with { WhenIdle = Goals.Stroll, WhenAttacking = Goals.ChaseBelow, WhenFleeing = null },
        Hurt = new() { Damage = DamageForm.Floored },
        Attack = new Swipe(),
        Gait = new BandWalker
        {
            Band = 0.9f,
            Climb = Leaps.UpAndOver,
            HurriedLoop = AnimationType.Walk,
            FeelsSpeedFactor = false,
            ShowsFlight = true,
            StopsAtWalls = true,
        },
        Liquid = LiquidRule.Bobbing,
        WhenUnseen = Unseen.RecoverAndStayIfWild,
        Burst = DeathBurst.Bones,
        ShunsDaylight = true,
    };

    static Species GiantSkeleton => Skeleton with { Ids = [GIANT_SKELETON], ShunsDaylight = false };
}
