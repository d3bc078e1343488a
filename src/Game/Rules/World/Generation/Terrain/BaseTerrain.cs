using static Thornveil.BiomeManager;
using static Thornveil.ConfigManager;

namespace Thornveil.WorldGeneration;

/// <summary>The first pass: gives every cell its tile and wall, by the band of its column and the ground line.</summary>
sealed class BaseTerrain(WorldDraft world)
{
    const int SoilDepth = UNDER_GROUND_HEIGHT_OFFSET;
    const int SnowyDescent = SNOW_MOUNTAIN_HALF_RIGHT - SNOW_MOUNTAIN_TOP_RIGHT;

    readonly Coast coast = new(world);

    public void FillCell(int index)
    {
        var (i, j) = Math.DivRem(index, world.Width);
        world.Set(i, j, FillOf(i, j));
    }

    Fill FillOf(int i, int j)
    {
        if (i == world.BirthPointI && j == world.BirthPointJ) return new(Blocks.Large(TileStateConst.Stone_of_Recall));
        return BandOf(j) switch
        {
            BiomeType.Coast when HasSpaceForCoast => coast.FillOf(i, j),
            BiomeType.SnowMountain => Mountain(i, j),
            BiomeType.Jungle => world.HugeTreeAt(j)?.FillOf(i, j) ?? Ground(i, j),
            _ => Ground(i, j),
        };
    }

    /// <summary>A narrow world would be all beach, with nowhere to be born.</summary>
    bool HasSpaceForCoast => world.Width >= 2 * COAST_LEFT_MAX;

    Fill Ground(int i, int j) => Layers(world.G(j) - i, snow: 0);

    Fill Mountain(int i, int j) => Layers(world.G(j) - i, SnowDepth(j));

    /// <summary>Snow takes the place of soil, from above.</summary>
    static Fill Layers(int depth, int snow)
    {
        if (depth < 0) return Fill.Sky;
        if (depth < snow) return Fill.Earth with { Tile = Blocks.Snow };
        return depth < SoilDepth ? Fill.Earth : Fill.Rock;
    }

    /// <summary>One row at half the mountain's height, eleven on its top.</summary>
    int SnowDepth(int j)
    {
        if (j is < SNOW_MOUNTAIN_HALF_LEFT or > SNOW_MOUNTAIN_HALF_RIGHT) return 0;
        int top = world.MountainTopLeftJ;
        float wayDown = 0;
        if (j < top) wayDown = (float)(top - j) / (top - SNOW_MOUNTAIN_HALF_LEFT);
        else if (j > SNOW_MOUNTAIN_TOP_RIGHT) wayDown = (float)(j - SNOW_MOUNTAIN_TOP_RIGHT) / SnowyDescent;
        const int Growth = SNOW_MOUNTAIN_SNOW_THICKNESS_MAX - SNOW_MOUNTAIN_SNOW_THICKNESS_MIN;
        return SNOW_MOUNTAIN_SNOW_THICKNESS_MIN + (int)(Growth * (1 - wayDown));
    }
}
