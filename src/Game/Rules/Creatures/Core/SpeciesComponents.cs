namespace ThornveilCreatureComponent;

// The tags by which the systems of a species find their creatures.

// Mounts and herds.
public struct AlpacaUnitComponent : IComponent;
public struct IceAlpacaUnitComponent : IComponent;
public struct LavaAlpacaUnitComponent : IComponent;
public struct StoneAlpacaUnitComponent : IComponent;
public struct FlyAlpacaUnitComponent : IComponent;
public struct OstrichUnitComponent : IComponent;
public struct BoarUnitComponent : IComponent;
public struct BisonUnitComponent : IComponent;

// Small walkers and their big kin.
public struct AngoraUnitComponent : IComponent;
public struct GiantAngoraUnitComponent : IComponent;
public struct FortuneBrocadeRabbitUnitComponent : IComponent;
public struct HermitCrabUnitComponent : IComponent;
public struct GiantHermitCrabUnitComponent : IComponent;
public struct FrogUnitComponent : IComponent;
public struct GiantFrogUnitComponent : IComponent;

// Slimes and mimics.
public struct SlimeUnitComponent : IComponent;
public struct AncientSlimeUnitComponent : IComponent;
public struct AncientSlimeIceUnitComponent : IComponent;
public struct AncientSlimeLavaUnitComponent : IComponent;
public struct GreedyChestUnitComponent : IComponent;
public struct IceChestUnitComponent : IComponent;
public struct StoneChestUnitComponent : IComponent;
public struct LavaChestUnitComponent : IComponent;

// Hunters on the ground.
public struct HyenaUnitComponent : IComponent;
public struct SpiderUnitComponent : IComponent;
public struct OnionMonsterUnitComponent : IComponent;
public struct DarkAlpacaRiderUnitComponent : IComponent;

// In the air.
public struct HawkUnitComponent : IComponent;
public struct GiantHawkUnitComponent : IComponent;
public struct FalconUnitComponent : IComponent;
public struct GiantFalconUnitComponent : IComponent;
public struct BatUnitComponent : IComponent;
public struct BeeUnitComponent : IComponent;
public struct GhostUnitComponent : IComponent;
public struct GhostWhiteUnitComponent : IComponent;
public struct WraithUnitComponent : IComponent;
public struct WraithDarkUnitComponent : IComponent;

// In water and lava.
public struct PiranhaUnitComponent : IComponent;
public struct DragonFishUnitComponent : IComponent;
public struct GiantDragonFishUnitComponent : IComponent;

/// <summary>The giant angora that a small one runs to when it flees.</summary>
public record struct FollowGiantAngoraComponent(Entity giantAngoraEntity) : IComponent;

public record struct TreeSpiritUnitComponent(byte variety, byte hasWeapon) : IComponent;

/// <summary>The undead can be called out of the ground.</summary>
public interface IRisingUndead : IComponent
{
    /// <summary>1 while it rises.</summary>
    byte onCall { get; set; }

    /// <summary>Seconds until it has gathered itself.</summary>
    float callRecoverTimer { get; set; }

    /// <summary>The height that it rises to.</summary>
    float callEndY { get; }
}

public record struct SkeletonUnitComponent(byte onCall, float callRecoverTimer, float callEndY) : IRisingUndead;

public record struct GhoulUnitComponent(
    byte headVariety, byte bodyVariety, byte legVariety, byte onCall, float callRecoverTimer, float callEndY) : IRisingUndead;

public record struct SkeletonArcherUnitComponent(byte onCall, float callRecoverTimer, float callEndY) : IRisingUndead
{
    /// <summary>Seconds left of the aim, or of the reload.</summary>
    public float aimTimer;

    public byte isAiming, isReloading, isPointingAtTarget;
    public float aimTargetX, aimTargetY;

    /// <summary>Where an arrow leaves the bow.</summary>
    public float projectorPosX, projectorPosY;
}
