namespace ThornveilUnitSystem;

/// <summary>The lower edge of a falling box on its way through one row.</summary>
/// <param name="Height">The lowest it has been in that row.</param>
/// <param name="CameFrom">The highest it has been in this step.</param>
readonly record struct Feet(float Left, float Right, float Height, float CameFrom);

/// <summary>When one-way floors hold.</summary>
static class UnitPlatformStandUtil
{
    /// <summary>Feet that come from no further than this below a platform's surface still get onto it.</summary>
    const float Reach = 0.2f;

    /// <summary>A platform's state is three times its material, plus one of these.</summary>
    const int Flat = 0, HighOnTheLeft = 1, Forms = TileFacingRules.PlatformStatesPerStyle;

    public static bool TryStand(in Obstacle floor, in Feet feet, out float surface)
    {
        var cell = floor.Cell;
        if (cell.Type != TileTypeConst.Platform)
        {
            surface = floor.Box.Top;
            return floor.Box is { Width: > 0, Height: > 0 } && feet.CameFrom >= floor.Box.Bottom && Carries(floor.Box, feet);
        }

        surface = cell.I + 1;
        if (cell.State % Forms == Flat) return feet.CameFrom >= surface - Reach && Carries(new(cell.Corner, Vector2.One), feet);

        float left = cell.J, right = cell.J + 0.5f;
        var (highStep, lowStep) = cell.State % Forms == HighOnTheLeft ? (left, right) : (right, left);
        if (StepHolds(highStep, surface, feet)) return true;
        surface -= 0.5f;
        return StepHolds(lowStep, surface, feet);
    }

    static bool Carries(Rect floor, in Feet feet) =>
        feet.Height < floor.Top && TileBody.Meets(feet.Left, feet.Right, floor.Left, floor.Right);

    /// <summary>A step of a stair is half a tile wide. It does not lift a player back who sinks through it.</summary>
    static bool StepHolds(float left, float surface, in Feet feet) =>
        feet.Right > left && feet.Left < left + 0.5f
        && feet.Height < surface && feet.CameFrom >= surface - Reach
        && (feet.CameFrom >= surface || surface - feet.Height <= TileBody.ERROR_VALUE);
}
