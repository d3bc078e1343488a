using static Thornveil.CreatureFigure;
using static Thornveil.FortressGuardianConfig;

namespace ThornveilFortressGuardianSystem;

/// <summary>One of the guardian's four attacks: who provokes it, and when and where its hits fall.</summary>
/// <param name="Phase">The only phase that knows it; 0 for both.</param>
/// <param name="Provokers">It begins when the target is in one of these areas.</param>
sealed record GuardianAttack(byte Type, byte Phase, AnimationType Clip, Rect[] Provokers, params GuardianHit[] Hits)
{
    /// <summary>In the order in which it thinks of them.</summary>
    public static readonly GuardianAttack[] All =
    [
        new(Type: 4, Phase: 0, AnimationType.Skill_1, [TrampleSelect],
            new GuardianHit(0.8f, TrampleHit, new(TrampleSplash, new(1.7f, 1.5f), Stun: 1.5f))),
        new(Type: 1, Phase: 1, AnimationType.Attack, [Attack1Select],
            new GuardianHit(1.1f, Attack1Hit, new(Attack1Splash, new(1.7f, 1.5f), Stun: 1.5f))),
        new(Type: 2, Phase: 2, AnimationType.Attack_2, [Attack2UpperSelect, Attack2LowerSelect],
            new(1.0667f, Attack2Hit1),
            new(1.2333f, Attack2Hit2),
            new(1.3333f, Attack2Hit3, new(Attack2Splash3, new(2, 1.7f), Stun: 1.7f))),
        new(Type: 3, Phase: 2, AnimationType.Attack_3, [Attack3Select],
            new GuardianHit(0.9f, Attack3Hit)),
    ];

    public static GuardianAttack OfType(byte type)
    {
        foreach (var attack in All)
            if (attack.Type == type) return attack;
        throw new ArgumentOutOfRangeException(nameof(type));
    }

    public AnimationType ClipIn(byte phase) => Clip == AnimationType.Skill_1 && phase == 2 ? AnimationType.Skill_2 : Clip;
}

/// <param name="Time">Seconds into the attack.</param>
sealed record GuardianHit(float Time, Rect Direct, GuardianSplash? Splash = null);

/// <summary>Around a hit. It does no harm, but throws and stuns harder by these factors.</summary>
sealed record GuardianSplash(Rect Area, Vector2 Force, float Stun);
