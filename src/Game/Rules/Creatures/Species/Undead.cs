using static Thornveil.CreatureFigure;
using static Thornveil.CreatureIDConst;

namespace ThornveilCreatureSystem;

public static partial class Bestiary
{
    static Species Skeleton => new()
    {
        Ids = [SKELETON],
        Threat = new() { OwnedIgnoresRange = true, NoticesPlayers = true, CalmsUnseen = true },
        Mind = Mind.Pursuer with { WhenIdle = Goals.Stroll },
        Hurt = new() { Damage = DamageFormula.Floored },
        Attack = new Swipe(),
        Gait = new UndeadGait(),
        Liquid = LiquidRule.Bobbing with { First = DriftUnseen },
        WhenUnseen = Unseen.RecoverAndStayIfWild,
        Burst = DeathBurst.Bones,
        ShunsDaylight = true,
    };

    static Species GiantSkeleton => Skeleton with { Ids = [GIANT_SKELETON], ShunsDaylight = false };

    static Species SkeletonArcher => Skeleton with
    {
        Ids = [SKELETON_ARCHER],
        Mind = Skeleton.Mind with { WhenAttacking = Archery.KeepDistance },
        Attack = new Archery(),
        Liquid = Skeleton.Liquid! with { ChasingLoop = AnimationType.Run },
    };

    static Species Ghoul => Skeleton with
    {
        Ids = [GHOUL],
        Threat = Skeleton.Threat with { BlindTo = BuffId.GhoulSuit },
        Burst = DeathBurst.None,
    };

    static Species GiantGhoul => Ghoul with { Ids = [GIANT_GHOUL], ShunsDaylight = false };

    static bool DriftUnseen(Creature me)
    {
        if (me.IsSeen || me.IsOwned) return false;
        Unseen.Recover(me);
        me.Velocity = default;
        return false;
    }
}

/// <summary>The undead walk, unless their row of the creature table lets them jump gaps: then they hop.</summary>
public sealed record UndeadGait : Gait
{
    static readonly Hopper Hopping = new();

    static readonly BandWalker Walking = new()
    {
        Band = 0.9f,
        Climb = Leaps.UpAndOver,
        HurriedLoop = AnimationType.Walk,
        FeelsSpeedFactor = false,
        ShowsFlight = true,
        StopsAtWalls = true,
    };

    public override void Move(Creature me)
    {
        bool isCalm = me.State is CreatureAIStateType.Idle or CreatureAIStateType.Wander;
        if (isCalm && me.IsOwned && me.Path.Count == 0) me.Act(AnimationType.None);
        GaitOf(me).Move(me);
    }

    public override void Finish(Creature me) => GaitOf(me).Finish(me);

    static Gait GaitOf(Creature me) => me.Row.JumpWidth == 0 ? Walking : Hopping;
}
