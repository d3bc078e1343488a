namespace ThornveilUnitComponent;

/// <summary>
/// Where the previous physics step found the unit. Floors are looked for all the way down from there, so whoever sets a
/// unit down elsewhere sets this too.
/// </summary>
public record struct UnitLastPosCpt(Vector2 value) : IComponent;

/// <summary>The unit drops through platforms and trapdoors until the timer has run out.</summary>
public record struct UnitIgnorePlatform(float timer) : IComponent;

/// <summary>A hard landing, with the vertical speed it had.</summary>
public record struct UnitFallResultComponent(float resultFallValue) : IComponent;

/// <summary>The last check found the unit buried in blocks.</summary>
public struct UnitInBlockCpt : IComponent;

/// <summary>The unit is held at <c>curPosition</c>, which the grabber draws towards <c>targetPosition</c>.</summary>
public record struct UnitBeGrabComponent(Vector2 curPosition, Vector2 targetPosition) : IComponent;

/// <summary>A summoned creature that is still rising out of the ground.</summary>
public struct UnitSummonRising : IComponent;

/// <summary>A cactus block has just stopped the unit.</summary>
public record struct UnitEnterCactusBlock(Entity tileEntity, float enterTime) : IComponent;

/// <summary>When a cactus last hurt the unit.</summary>
public record struct UnitEnterCactusBlockLastTime(float enterTime) : IComponent;
