using static Thornveil.BiomeManager;
using static Thornveil.ConfigManager;

namespace Thornveil.WorldGeneration;

/// <summary>
/// The two ends of the world. The land ends in an overhanging cliff; far below lies a beach, and over the beach stands
/// a row of earthen shells on thin stems.
/// </summary>
sealed class Coast(WorldDraft world)
{
    public const int RockDepth = 30;

    const int BeachDepth = COAST_GROUND_HEIGHT_OFFSET;
    const int LeftCliff = COAST_LEFT_MAX - COAST_TRANSITION_WIDTH, RightBeach = COAST_RIGHT_MIN + COAST_TRANSITION_WIDTH;
    const int LeftCave = LeftCliff + COAST_CAVE_CENTER_DISTANCE, RightCave = RightBeach - COAST_CAVE_CENTER_DISTANCE;
    const int BeachWidth = LeftCliff;
    const int ShellDepth = 8, StemWaistDepth = 13;

    public Fill FillOf(int i, int j)
    {
        int ground = world.G(j);
        if (i > ground) return Fill.Sky;
        if (j is >= LeftCliff and < RightBeach) return Cliff(i, j, ground);
        if (i <= ground - RockDepth) return Fill.Rock;
        return i <= SandTop(j) ? new(Blocks.Sand) : Shell(i, j);
    }

    /// <summary>Dunes are five columns wide.</summary>
    int SandTop(int j) => world.G(j) - BeachDepth + COAST_SAND_HEIGHT_MIN
        + (int)((COAST_SAND_HEIGHT_MAX - COAST_SAND_HEIGHT_MIN) * world.GroundR(j / COAST_SAND_WIDTH * COAST_SAND_WIDTH));

    Fill Cliff(int i, int j, int ground)
    {
        bool isLeft = j < COAST_LEFT_MAX;
        int cave = isLeft ? LeftCave : RightCave, fromCave = Math.Abs(cave - j);
        bool isSeaSide = isLeft ? j <= cave : j >= cave;
        float nearness = (float)(COAST_CAVE_CENTER_DISTANCE - fromCave) / COAST_CAVE_CENTER_DISTANCE;
        int caveHeight = (int)(COAST_CAVE_HEIGHT * world.GroundR(cave));
        int caveRoof = world.G(cave) - COAST_CAVE_HEIGHT_OFFSET + (int)(nearness * caveHeight);

        Fill fill;
        if (i <= ground - RockDepth) fill = Fill.Rock;
        else if (i <= SandTop(j)) fill = Fill.Rock with { Tile = Blocks.Sand };
        else if (i <= ground - UNDER_GROUND_HEIGHT_OFFSET) fill = Fill.Rock.SolidIf(i > caveRoof);
        else if (!isSeaSide) fill = Fill.Earth.SolidIf(i > caveRoof);
        else fill = i <= (int)(ground - 0.5f * fromCave) ? Fill.Earth : Fill.Sky;
        if (!isSeaSide || fromCave == 0) return fill;

        // Towards the sea the back wall opens like a mouth.
        int middle = (ground - RockDepth + caveRoof) / 2;
        bool isMouth = i > middle - fromCave + (int)(2 * world.R(middle - 1, j))
            && i < middle + fromCave + (int)(2 * world.R(middle, j));
        return isMouth ? new(fill.Tile) : fill;
    }

    Fill Shell(int i, int j)
    {
        bool isLeft = j < LeftCliff;
        float crowding = world.GroundR(isLeft ? LeftCliff : RightBeach);
        int period = BeachWidth / (COAST_PILLAR_COUNT_MIN + (int)((COAST_PILLAR_COUNT_MAX - COAST_PILLAR_COUNT_MIN) * crowding));
        int width = (int)(COAST_PILLAR_WIDTH_COEFFICIENT * period), halfWidth = width / 2;
        int centre = j / period * period + period / 2, first = centre - halfWidth, last = first + width;
        bool fitsBeach = isLeft ? first >= 0 && last < LeftCliff : first > RightBeach && last < world.Width;
        if (!fitsBeach || j < first || j > last) return Fill.Sky;

        int ground = world.G(first), dx = Math.Abs(j - centre), dy = i - (ground - ShellDepth);
        float r = world.R(i, j);
        if (dy < 0)
        {
            int fromWaist = Math.Abs(i - (ground - StemWaistDepth));
            return dx <= 2 * r + 1 + fromWaist ? Fill.Earth.Hollow : Fill.Sky;
        }

        int height = COAST_PILLAR_MUD_HEIGHT_MIN
            + (int)((COAST_PILLAR_MUD_HEIGHT_MAX - COAST_PILLAR_MUD_HEIGHT_MIN) * world.R(ground, last));
        int flatTop = width / 3 + (int)(world.R(ground - ShellDepth + 1, centre) * (halfWidth - width / 3));
        float distance = MathF.Sqrt(dx * dx + dy * dy);
        bool isBeyondRim = dx > flatTop / 2 && distance > Math.Max(halfWidth, height) + (r > 0.5f ? 1 : 0);
        if (isBeyondRim || dy > height) return Fill.Sky;
        return Fill.Earth.SolidIf(distance > (3 * r + Math.Min(halfWidth, height)) * 0.5f);
    }
}
