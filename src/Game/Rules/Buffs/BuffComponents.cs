namespace ThornveilBuffComponent;

/// <summary>A buff whose timer runs on this peer; a timer of -1 never ends. A unit gets the list with its first buff.</summary>
public record struct BuffComponent_Local(uint id, int level, float timer, float secondTimer, Entity effectEntity) : IListElement;

public struct BuffBurnCpt : IComponent;

public struct BuffFrostCpt : IComponent;

public struct BuffPetrificationCpt : IComponent;

/// <summary>The wind carries the unit wherever it wants to go.</summary>
public struct BuffWindBlessCpt : IComponent;

/// <summary>The body's temperature, and the buff that heat or cold has put on it.</summary>
public record struct TemperatureComponent(float temperature, uint buffId, int buffLv) : IComponent;

/// <summary>The temperatures between which the body is well.</summary>
public record struct TemperatureResistComponent(float resistHeat, float resistCold) : IComponent;
