using static Thornveil.BiomeManager;
using static Thornveil.ConfigManager;

namespace Thornveil.WorldGeneration;

/// <summary>
/// Walks the ground from the left edge to the right, a column at a time. The lowlands wander about the world's base
/// row; the mountain climbs in twenty terraces to its top and comes down the same way.
/// </summary>
sealed class GroundLine(int worldGroundI)
{
    const int TerraceWidth = 17;
    const float CliffShare = 0.3f;
    const float GentleSlope = 0.8f, SteepSlope = 1.2f;

    readonly int worldGroundI = worldGroundI;
    int groundI = worldGroundI;
    int averageRise;
    int terraceWidth, terraceRise, columnsDone, riseDone = -1;
    bool isMountaionTop;

    /// <summary>The first column of the mountain's flat top.</summary>
    public int MountainTopLeftJ { get; private set; } = SNOW_MOUNTAIN_TOP_LEFT;

    /// <summary>The ground row of the next column. The order of the draws is part of what a seed means.</summary>
    public int Step(int j, ref XorShift32 random)
    {
        float r = random.NextFloat();
        if (j == SNOW_MOUNTAIN_MIN) BeginMountain(ref random);

        if (j is >= SNOW_MOUNTAIN_MIN and < SNOW_MOUNTAIN_MAX) CrossMountain(j, r, ref random);
        else if (BandOf(j) is not null) Wander(r, pull: 0.01f * (groundI - worldGroundI), riseFrom: 0.9f, fallBelow: 0.1f);
        return groundI;
    }

    /// <summary>The further the ground has strayed, the harder it is pulled back.</summary>
    void Wander(float r, float pull, float riseFrom, float fallBelow)
    {
        if (r >= pull + riseFrom) groundI++;
        else if (r < pull + fallBelow) groundI--;
    }

    void BeginMountain(ref XorShift32 random)
    {
        averageRise = (SNOW_MOUNTAIN_TOP_HEIGHT - groundI) / SNOW_MOUNTAIN_STEP_COUNT_MIN;
        random.NextUInt();
        BeginTerrace(GentleSlope, ref random);
    }

    void BeginTerrace(float slope, ref XorShift32 random)
    {
        terraceWidth = TerraceWidth + random.NextInt(-2, 2);
        terraceRise = (int)(slope * averageRise);
        columnsDone = 0;
    }

    void CrossMountain(int j, float r, ref XorShift32 random)
    {
        if (columnsDone == terraceWidth)
        {
            BeginTerrace(j is >= SNOW_MOUNTAIN_HALF_LEFT and <= SNOW_MOUNTAIN_HALF_RIGHT ? SteepSlope : GentleSlope, ref random);
            riseDone = 0;
            if (j <= SNOW_MOUNTAIN_TOP_LEFT && groundI + terraceRise > SNOW_MOUNTAIN_TOP_HEIGHT)
            {
                isMountaionTop = true;
                MountainTopLeftJ = j;
            }
        }
        else if (j >= SNOW_MOUNTAIN_TOP_LEFT) isMountaionTop = j <= SNOW_MOUNTAIN_TOP_RIGHT;

        if (isMountaionTop) Wander(r, pull: 0.1f * (groundI - SNOW_MOUNTAIN_TOP_HEIGHT), riseFrom: 0.75f, fallBelow: 0.25f);
        else if (j < SNOW_MOUNTAIN_TOP_LEFT) Advance(Climb(r, steep: j >= SNOW_MOUNTAIN_HALF_LEFT), direction: 1);
        else if (j >= SNOW_MOUNTAIN_TOP_RIGHT) Advance(Descend(r, steep: j < SNOW_MOUNTAIN_HALF_RIGHT), direction: -1);
    }

    void Advance(int rows, int direction)
    {
        groundI += rows * direction;
        riseDone += rows;
        columnsDone++;
    }

    /// <summary>The share of the terrace's height that is still to be made.</summary>
    float RiseLeft => (float)(terraceRise - riseDone) / terraceRise;

    /// <summary>On the way up a terrace begins with its cliff.</summary>
    int Climb(float r, bool steep)
    {
        if (columnsDone > CliffShare * terraceWidth) return Bump(r);
        if (r <= RiseLeft) return (steep ? 2 : 1) + (int)(2 * r / RiseLeft);
        return steep && r <= RiseLeft + 0.3f ? 1 + (int)(2 * (r - RiseLeft) / 0.3f) : 1;
    }

    /// <summary>On the way down it ends with it.</summary>
    int Descend(float r, bool steep)
    {
        if (columnsDone < (1 - CliffShare) * terraceWidth) return Bump(r);
        if (r <= RiseLeft) return steep ? 3 : 2;
        return steep && r <= RiseLeft + 0.3f ? 2 : 1;
    }

    static int Bump(float r) => r switch
    {
        >= 0.8f => -1,
        >= 0.6f => 1,
        _ => 0,
    };
}
