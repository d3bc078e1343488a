using static Thornveil.CreatureFigure;
using static Thornveil.CreatureIDConst;

namespace ThornveilCreatureSystem;

public static partial class Bestiary
{
    static Species Slime => new()
    {
        Ids = [SLIME],
        Threat = new() { MildUpTo = 50, NoticesPlayers = true },
        Mind = Mind.Pursuer,
        Hurt = new() { Damage = DamageFormula.Floored },
        Attack = new SlimeTouch(),
        Gait = new Hopper(),
        Liquid = LiquidRule.Bobbing with { Attacks = true },
        EachFrame = SlimeTouch.Gurgle,

        // All slimes are counted together: hurt ones in one land would keep those of the next away for a day.
        WhenUnseen = Unseen.RecoverIfHurt,
        DeadLoop = AnimationType.Idle,
        Burst = DeathBurst.Slime,
    };

    static Species FireSlime => Slime with { Ids = [SLIME_FIRE], Burst = DeathBurst.FireSlime, OnDeath = SlimeExplosion.Heat };
    static Species IceSlime => Slime with { Ids = [SLIME_ICE], Burst = DeathBurst.IceSlime, OnDeath = SlimeExplosion.Chill };

    static Species AncientSlime => new()
    {
        Ids = [ANCIENT_SLIME],
        Threat = ThreatRule.Fearless,
        Mind = Mind.Pursuer,
        Hurt = new() { Damage = DamageFormula.Floored },
        Attack = new Crush(),
        Gait = new Hopper(),
        Liquid = LiquidRule.Bobbing,
        EachFrame = SlimeTouch.Gurgle,
        DeadLoop = AnimationType.Idle,
        Burst = DeathBurst.Slime,
    };

    static Species AncientIceSlime => AncientSlime with { Ids = [ANCIENT_SLIME_ICE], Burst = DeathBurst.IceSlime };
    static Species AncientLavaSlime => AncientSlime with { Ids = [ANCIENT_SLIME_LAVA], Burst = DeathBurst.FireSlime };
}
