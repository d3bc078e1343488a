using static Thornveil.BiomeManager;
using static Thornveil.ConfigManager;

namespace Thornveil.WorldGeneration;

/// <summary>
/// Cellular noise: points are scattered over a coarse grid, rock stays around each of them, and what lies far from all
/// becomes a web of caves. The web is the same in every world; the ground above it is not.
/// </summary>
sealed class Caves(WorldDraft world)
{
    const int Spacing = (int)UNDER_GROUND_CAVE_GAP;
    const float OpenFrom = 0.73f;

    /// <summary>The points of three grid columns, row after row from the one below the world.</summary>
    readonly Vector2[] points = new Vector2[3 * (world.Height / Spacing + 3)];
    int pointsColumn = -1;

    public void CarveColumn(int j)
    {
        if (pointsColumn != j / Spacing) ScatterPoints(j / Spacing);
        for (int i = HighestRow(j); i >= 0; i--)
        {
            float nearest = float.MaxValue;
            foreach (var point in points.AsSpan(3 * (i / Spacing), 9))
            {
                float rows = point.X - (float)i / Spacing, columns = point.Y - (float)j / Spacing;
                nearest = MathF.Min(nearest, rows * rows + columns * columns);
            }
            if (MathF.Sqrt(MathF.Sqrt(nearest)) > OpenFrom) world.SetTile(i, j, Blocks.Air);
        }
    }

    /// <summary>Under the beach a crust of rock must stay, or the sand would run out.</summary>
    int HighestRow(int j)
    {
        int belowSoil = world.G(j) - UNDER_GROUND_HEIGHT_OFFSET;
        if (BandOf(j) != BiomeType.Coast) return belowSoil;
        float crust = UNDER_GROUND_COAST_OFFSET_MIN
            + (UNDER_GROUND_COAST_OFFSET_MAX - UNDER_GROUND_COAST_OFFSET_MIN) * world.R(belowSoil, j);
        return Round.Down(world.G(j) - Coast.RockDepth - crust);
    }

    void ScatterPoints(int gridColumn)
    {
        pointsColumn = gridColumn;
        for (int n = 0; n < points.Length; n++)
        {
            float x = n / 3 - 1, y = gridColumn + n % 3 - 1;
            float aside = Hash(34.35f * y + (23.62f * x - 300)), up = Hash(38.89f * y + (45.13f * x + 256));
            points[n] = new(x + 2 * aside - 1, y + 2 * up - 1);
        }
    }

    /// <summary>The cosine is taken in double precision, where all machines agree on the digits that a float keeps.</summary>
    static float Hash(float value)
    {
        float wave = (float)Math.Cos(value * 189.42f) * 343.42f;
        return wave - MathF.Floor(wave);
    }
}
