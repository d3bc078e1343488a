using static Thornveil.CreatureFigure;
using static Thornveil.CreatureIDConst;

namespace ThornveilCreatureSystem;

public static partial class Bestiary
{
    static Species Slime => new()
    {
        Ids = [SLIME],
        Threat = new() { MildUpTo = 50, NoticesPlayers = true },
        Mind = Mind.OnFoot with { WhenAttacking = Goals.ChaseBelow, WhenFleeing = null },
        Hurt = new() { Damage = DamageForm.Floored },
        Attack = new SlimeTouch(),
        Gait = new Hopper(),
        Liquid = LiquidRule.Bobbing with { Attacks = true },
        EachFrame = SlimeTouch.Gurgle,
        DeadLoop = AnimationType.Idle,
        Burst = DeathBurst.Slime,
    };

    static Species FireSlime => Slime with { Ids = [SLIME_FIRE], Burst = DeathBurst.FireSlime };
    static Species IceSlime => Slime with { Ids = [SLIME_ICE], Burst = DeathBurst.IceSlime };
}
