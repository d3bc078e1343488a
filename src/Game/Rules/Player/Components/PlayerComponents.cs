using static Thornveil.PlayerFigure;

namespace ThornveilPlayerComponent;

/// <summary>The unit is a player; the id is that of his character.</summary>
public record struct PlayerUnitComponent(long id) : IComponent;

public record struct PlayerInfomationComponent(float hp, float hpMax, float mp, float mpMax, float atk, float def) : IComponent;

public record struct PlayerAppearanceComponent(
    GenderType genderType,
    HairColorType hairColorType,
    HairstyleType hairstyleType,
    EyeColorType eyeColorType) : IComponent;

public struct PlayerTimerComponent : IComponent
{
    public float attackTimer;
    public float beStunTimer;

    /// <summary>How long he has pushed against a step.</summary>
    public float autoJumpHoldTimer;
}

public record struct PlayerHpregenTimerCpt(float hpregenTimer) : IComponent;

public record struct PlayerMpregenTimerCpt(float mpregenTimer) : IComponent;

/// <summary>What hurt him last, for the line that tells of his death.</summary>
public record struct PlayerLastDamageSourceComponent(uint attackerUnitId, short attackerKind, PlayerDeathCause deathCause)
    : IComponent;

/// <summary>What the player's figure shows.</summary>
public struct PlayerSpineComponent : IComponent
{
    public AnimationType loopAnima;
    public AnimationType actAnima;
    public ArmAction preArmAction;
    public ArmAction curArmAction;
    public int consumeItemId;

    /// <summary>Where arm and eyes point, perhaps beyond the edge of the world; null for nowhere.</summary>
    public Vector2? touchWorldPos;

    public bool faceLeft;
    public float opacity;
    public Entity mountEntity;
    public bool injured;

    // What the other peers need to show his hands and his digging.
    public byte netBackHandAnimation;
    public int netThrowHoldItemId;
    public byte netDigMode;
    public short netDigTileI, netDigTileJ, netDigTileType;
    public byte netDigTileState;
    public float netDigProgress01;
    public int netEatPulseForRelay;
}
