using Engine.Physics;

namespace ThornveilPlayerComponent;

/// <summary>He rides a flying alpaca, whose energy goes from 0 to 100.</summary>
public record struct FlyingAlpacaRideStateCpt(float flyEnergy, bool isFlying) : IComponent;

/// <summary>On a flying alpaca: the energy that its last rider has left it.</summary>
public record struct FlyAlpacaPersistedEnergyCpt(float flyEnergy) : IComponent;

/// <summary>He rides in a room, where a ridden mount is not a unit.</summary>
public record struct PlayerNetMountPersistComponent(
    short mountKind, int saddleId, float mountHp, float flyEnergy, bool isFlyingAlpaca) : IComponent;

/// <summary>The rider's collider on foot, kept while he has the mount's.</summary>
public record struct OwnColliderComponent(Collider collider) : IComponent;
