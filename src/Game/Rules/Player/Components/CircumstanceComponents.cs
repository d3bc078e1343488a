namespace ThornveilPlayerComponent;

// What a player carries only for a time.

/// <summary>He is dead, and what this death costs him has been taken.</summary>
public struct UnitDeathTombstoneDone : IComponent;

/// <summary>He has just come back to life; for so many seconds nothing hurts him.</summary>
public record struct ReviveGraceComponent(float remainingTime) : IComponent;

/// <summary>He rides a flying alpaca, whose energy goes from 0 to 100.</summary>
public record struct FlyingAlpacaRideStateCpt(float flyEnergy, bool isFlying) : IComponent;

/// <summary>He rides a mount that has no entity on this peer.</summary>
public record struct PlayerNetMountPersistComponent(short mountKind, int saddleId) : IComponent;
