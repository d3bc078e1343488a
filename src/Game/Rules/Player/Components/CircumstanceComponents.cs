namespace ThornveilPlayerComponent;

// What a player carries only for a time.

/// <summary>He is dead, and comes back in this many seconds.</summary>
public record struct ReviveCountdownComponent(float remainingTime) : IComponent;

/// <summary>He is dead, and what this death costs him has been taken.</summary>
public struct UnitDeathTombstoneDone : IComponent;

/// <summary>He has just come back to life; for this many seconds nothing hurts him.</summary>
public record struct ReviveGraceComponent(float remainingTime) : IComponent;
