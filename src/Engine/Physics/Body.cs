using Engine.Entities;

namespace Engine.Physics;

/// <summary>An entity with this and a position is a body: it moves in every fixed step.</summary>
public struct Velocity(Vector2 linear) : IComponent
{
    const float SlowestWithADirection = 0.0001f;

    public Vector2 Linear = linear;

    /// <summary>Counter-clockwise from the right; 0 for a body at rest.</summary>
    public readonly float Degrees =>
        Linear.Length() > SlowestWithADirection ? float.RadiansToDegrees(MathF.Atan2(Linear.Y, Linear.X)) : 0;

    /// <param name="degrees">Counter-clockwise from the right.</param>
    public static Velocity Along(float degrees, float speed)
    {
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(degrees));
        return new(new Vector2(cos, sin) * speed);
    }
}

/// <summary>How many times gravity pulls on the body. Without it, it does not fall.</summary>
public record struct GravityFactor(float Value) : IComponent;

/// <summary>The share of its speed that the body loses in a second, taken step by step.</summary>
public record struct Damping(float Linear) : IComponent;
