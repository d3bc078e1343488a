using static Thornveil.CreatureIDConst;

namespace ThornveilCreatureSystem;

public static partial class Bestiary
{
    static Species Boar => new()
    {
        Ids = [BOAR],
        Threat = new() { ForgetsTheDead = true },
        Hurt = new() { Grudge = Grudges.AngerOrFlight },
        Attack = new Bite { OnFoot = true },
        Gait = new BandWalker { Band = 0.3f },
        WhenUnseen = Unseen.Recover,
    };

    static Species Bison => new()
    {
        Ids = [BISON],
        Hurt = new() { Grudge = BisonHerd.Rally },
        Attack = new Bite { OnFoot = true, WaitsForClip = true, InAnyState = true, Lift = 1 },
        Gait = new BandWalker { Band = 0.3f },
        EachFrame = BisonHerd.Stampede,
        WhenUnseen = Unseen.Recover,
    };
}
