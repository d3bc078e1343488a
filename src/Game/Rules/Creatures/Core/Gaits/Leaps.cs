namespace ThornveilCreatureSystem;

/// <summary>The velocities with which jumps begin.</summary>
public static class Leaps
{
    const float G = 9.8f;

    /// <summary>Comes down at the height it left, that far to the right (or, below 0, to the left).</summary>
    public static Vector2 Across(float distance, float speed)
    {
        if (speed == 0) return default;
        float time = MathF.Abs(distance / speed);
        return new(Towards(distance, speed), time * G / 2);
    }

    /// <summary>The same, but short hops are higher than they need be, and long ones lower.</summary>
    public static Vector2 Skip(float distance, float speed)
    {
        if (speed == 0) return default;
        float time = MathF.Abs(distance / speed);
        return new(Towards(distance, speed), G * MathF.Sqrt(time * 3 / 16));
    }

    /// <summary>Arrives at the top of its flight.</summary>
    public static Vector2 Up(Vector2 way)
    {
        float rise = SpeedToRise(MathF.Abs(way.Y));
        return new(rise == 0 ? 0 : way.X * G / rise, rise);
    }

    /// <summary>As high, but a sixth slower sideways.</summary>
    public static Vector2 SteeplyUp(Vector2 way) => Up(way with { X = way.X * 5 / 6 });

    /// <summary>Half a tile higher than needed, and slower sideways the higher it goes.</summary>
    public static Vector2 UpAndOver(Vector2 way)
    {
        float height = MathF.Abs(way.Y) + 0.5f;
        return new(2.5f * way.X / height, SpeedToRise(height));
    }

    /// <summary>Rises a little, then falls onto the spot.</summary>
    public static Vector2 Down(Vector2 way, float hop)
    {
        float rise = SpeedToRise(hop);
        return new(way.X / ((rise + SpeedToRise(MathF.Abs(way.Y) + hop)) / G), rise);
    }

    /// <summary>Until it is back at the height it left.</summary>
    public static float SecondsAloft(Vector2 leap) => 2 * leap.Y / G;

    static float SpeedToRise(float height) => MathF.Sqrt(2 * G * height);

    static float Towards(float distance, float speed) => distance < 0 ? -speed : speed;
}
