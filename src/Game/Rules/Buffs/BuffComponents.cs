namespace ThornveilBuffComponent;

/// <summary>A buff on a unit. A unit gets its list with its first buff, and each buff is in it at most once.</summary>
public interface IBuffEntry : IListElement
{
    uint id { get; set; }
    int level { get; set; }

    /// <summary>Seconds left; exactly -1 never ends.</summary>
    float timer { get; set; }

    /// <summary>Seconds until it next acts.</summary>
    float secondTimer { get; set; }

    /// <summary>The entity that its visual effect follows, if it has one.</summary>
    Entity effectEntity { get; set; }
}

/// <summary>A buff whose timer runs on this peer.</summary>
public record struct BuffComponent_Local(uint id, int level, float timer, float secondTimer, Entity effectEntity) : IBuffEntry;

/// <summary>A buff whose timer runs on another peer: here it lasts until it is asked to end.</summary>
public record struct BuffComponent_UnLocal(uint id, int level, float timer, float secondTimer, Entity effectEntity) : IBuffEntry;

/// <summary>On an entity of its own, which stays with the unit and carries a buff's visual effect.</summary>
public record struct BuffEffectFollowEntityComponent(Entity unitEntity) : IComponent;

// Tags that a unit carries while the buff of that name lasts. Statues, and alpacas and chests of ice or lava, are born with one.

public struct BuffBurnCpt : IComponent;

public struct BuffFrostCpt : IComponent;

public struct BuffPetrificationCpt : IComponent;

/// <summary>The wind carries the unit wherever it wants to go.</summary>
public struct BuffWindBlessCpt : IComponent;

/// <summary>Neither heat nor cold harms the unit.</summary>
public struct BuffEarthBlessCpt : IComponent;

public struct BuffDarkAlpacaRideCpt : IComponent;

/// <summary>The body's temperature, and the buff that heat or cold has put on it.</summary>
public record struct TemperatureComponent(float temperature, uint buffId, int buffLv) : IComponent;

/// <summary>The temperatures between which the body is well.</summary>
public record struct TemperatureResistComponent(float resistHeat, float resistCold) : IComponent;
