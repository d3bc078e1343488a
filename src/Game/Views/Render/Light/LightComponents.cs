namespace Thornveil;

/// <summary>On a tile's render entity: it wants a light.</summary>
/// <param name="offset">From the corner of its cell.</param>
public record struct TileLightCreateComponent(
    float twinkleScaleOffset, float twinkleIntervalFactor, Vector2 offset, Vector3 color, float strength) : IComponent;

/// <summary>On a render entity that has its light. The two are linked, and are destroyed together.</summary>
public record struct TileLightComponent(Entity lightEntity, float initialStrength) : IComponent;

/// <summary>On the cell of a lamp: switch its light on or off.</summary>
public record struct TileLightSWComponent(bool isOpen) : IComponent;

/// <summary>Makes an entity a light. Its strength is the budget of each ray; 0 is dark.</summary>
public record struct TileLightMeshComponent(float strength) : IComponent
{
    public LightRays Rays;
}

public record struct TileLightColorComponent(Vector3 color) : IComponent;

/// <summary>On a light that swells and shrinks.</summary>
public record struct TileLightTwinkleComponent(float twinkleScaleOffset, float twinkleIntervalFactor, float timer = 0)
    : IComponent
{
    public readonly float Scale => 1 + twinkleScaleOffset * (float)Math.Sin(timer * twinkleIntervalFactor);
}
