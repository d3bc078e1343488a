namespace Thornveil;

/// <summary>The numbers of the fortress's guardian. Its actions last as long as their clips.</summary>
public static class FortressGuardianConfig
{
    public const float MaxHp = 5000, MoveSpeed = 6.5f, Acceleration = 30;
    public const float Damage = 100, ForceX = 11, ForceY = 2.2f, StunSeconds = 0.9f, AttackCooldown = 1;
    public const float IntroSeconds = 7.4667f, SwitchSeconds = 12.5333f, HideSeconds = 3.5333f, ReviveSeconds = 4.3667f;

    /// <summary>From its death until it begins to rise again.</summary>
    public const float RespawnSeconds = 10;

    /// <summary>When no living player has been in the arena for this long, the fight is over.</summary>
    public const float OutsideResetSeconds = 10;

    /// <summary>Rock can bar its way home. After this long it is simply there.</summary>
    public const float LongestWayHomeSeconds = 15;

    /// <summary>The reward: this book, with this spell in it.</summary>
    public const int MagicBookItemId = 40000093, PetrificationMagicId = 60000043;

    // The areas are measured from its feet while it faces right.

    // A target in one of these makes it begin that attack.
    public static readonly Rect Attack1Select = new(6.5f, -2, 3, 10.128571f);
    public static readonly Rect Attack2UpperSelect = new(-0.8337145f, 13.929804f, 10.486613f, 3.992487f);
    public static readonly Rect Attack2LowerSelect = new(4.7611537f, -2, 8.932465f, 14.87138f);
    public static readonly Rect Attack3Select = new(2, 10, 6, 12);
    public static readonly Rect TrampleSelect = new(1.2729099f, -0.5f, 3.2270901f, 4);

    // A hit hurts; a splash only throws and stuns.
    public static readonly Rect Attack1Hit = new(6, -2, 4, 10.690278f);
    public static readonly Rect Attack1Splash = new(2, -2, 12, 10.690278f);
    public static readonly Rect Attack2Hit1 = new(-2.5f, 13.5f, 13, 5);
    public static readonly Rect Attack2Hit2 = new(8.248331f, 3.5f, 6.751669f, 11);
    public static readonly Rect Attack2Hit3 = new(6.8747215f, -1, 10.250557f, 6);
    public static readonly Rect Attack2Splash3 = new(-0.813196f, -1, 25.626392f, 6);
    public static readonly Rect Attack3Hit = new(1.5f, 10, 7, 12);
    public static readonly Rect TrampleHit = new(1.414841f, -0.5f, 2.9432273f, 4);
    public static readonly Rect TrampleSplash = new(-1.528386f, -0.5f, 8.829682f, 4);

    /// <summary>What its body breaks as it walks.</summary>
    public static readonly Rect BodyClear = new(-2, 0, 4, 13);

    /// <param name="attackType">1 to 3 are its blows, and 4 is the trample.</param>
    public static float GetAttackDuration(int attackType) => attackType switch
    {
        1 => 3.9f,
        2 => 4,
        3 => 5,
        4 => 2.3667f,
        _ => 0,
    };
}
