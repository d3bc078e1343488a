namespace ThornveilUnitComponent;

// How deep a unit is in water or lava, each with the time at which that began. Only the physics adds them.

/// <summary>Touches water.</summary>
public record struct UnitOnWaterComponent(float time) : IComponent;

/// <summary>Water reaches its middle and slows it.</summary>
public record struct UnitInWaterComponent(float time) : IComponent;

/// <summary>Water covers it.</summary>
public record struct UnitUnderWaterComponent(float startTime) : IComponent;

/// <summary>Has just surfaced; stays for one physics step.</summary>
public struct UnitExitUnderWaterComponent : IComponent;

public record struct UnitOnLavaComponent(float time) : IComponent;

public record struct UnitInLavaComponent(float time) : IComponent;

public record struct UnitUnderLavaComponent(float time) : IComponent;

public struct UnitExitUnderLavaComponent : IComponent;

/// <summary>Either liquid is deep enough to swim in.</summary>
public struct CanFloatCpt : IComponent;
