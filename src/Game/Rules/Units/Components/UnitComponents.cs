namespace ThornveilUnitComponent;

// What every unit carries from its birth.

/// <summary>Unique within a world and the same on every peer; 0 is no unit.</summary>
public record struct UnitIDComponent(uint id) : IComponent;

/// <summary>One of the codes of <see cref="Thornveil.UnitType"/>.</summary>
public record struct UnitTypeComponent(int type) : IComponent;

/// <summary>The species of a creature, the row of a bullet; 0 for players and items.</summary>
public record struct UnitKindComponent(short kind) : IComponent;

public record struct UnitMoveSpeedFactorCpt(float value) : IComponent;

public record struct UnitAttackFactorCpt(float value) : IComponent;

public record struct UnitDefendFactorCpt(float value) : IComponent;

public record struct UnitElementFactorCpt(float fire, float water, float earth, float wind) : IComponent;

/// <summary>How many causes stun the unit right now.</summary>
public record struct UnitStunCounterCpt(int count) : IComponent;

// Tags that only some carry.

/// <summary>The unit manager knows the unit.</summary>
public struct UnitInitedComponent : IComponent;

/// <summary>Another peer simulates the unit; here it is only shown.</summary>
public struct UnLocalUnitComponent : IComponent;

/// <summary>Takes no damage. A player with it flies through tiles.</summary>
public struct UnitInvincibleComponent : IComponent;

/// <summary>Here to stay: it neither merges nor expires, and keeps its view everywhere.</summary>
public struct MapEntityPersistentComponent : IComponent;

/// <summary>The unit is meant to be seen when the camera is near.</summary>
public struct UnitHaveGameObject : IComponent;

/// <summary>The unit has a view at the moment.</summary>
public struct UnitFollowByGameObject : IComponent;
