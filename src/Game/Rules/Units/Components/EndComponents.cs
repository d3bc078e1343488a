namespace ThornveilUnitComponent;

// The three ways to ask for a unit's end. Nobody destroys a unit's entity himself.

/// <summary>Ends the unit in the first frame that sees this tag.</summary>
public struct UnitDestroyComponent : IComponent;

/// <summary>Ends the unit after this many seconds.</summary>
public record struct UnitDestroyDelayComponent(float timer) : IComponent;

/// <summary>Fades the unit out, then ends it.</summary>
public record struct UnitDisappearComponent(float disappearTotalTime, float disappearTimer) : IComponent;

/// <summary>The unit has died but is still there: a creature on its way out, a player until he is revived.</summary>
public struct UnitDieComponent : IComponent;
