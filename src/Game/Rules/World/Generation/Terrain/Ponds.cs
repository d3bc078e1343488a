using static Thornveil.BiomeManager;
using static Thornveil.ConfigManager;

namespace Thornveil.WorldGeneration;

/// <summary>Bowls of water in the savanna. Of every eight chunks of 32 columns the luckiest one gets a pond.</summary>
sealed class Ponds(WorldDraft world)
{
    const int ChunkWidth = GROUND_WATER_POOL_INTERVAL, SectorChunks = GROUND_WATER_POOL_SECTOR_CHUNK_COUNT;

    public int ChunkCount => world.Width / ChunkWidth;

    public void DigChunk(int chunk)
    {
        int chunkJ = chunk * ChunkWidth;
        if (!IsSavanna(chunkJ) || LuckiestOfSector(chunk) != chunkJ) return;

        const int Widths = GROUND_WATER_POOL_WIDTH_MAX - GROUND_WATER_POOL_WIDTH_MIN + 1;
        const int Depths = GROUND_WATER_POOL_HEIGHT_MAX - GROUND_WATER_POOL_HEIGHT_MIN + 1;
        int width = GROUND_WATER_POOL_WIDTH_MIN + (int)(world.R(1, chunkJ) * Widths);
        int first = chunkJ + 1 + (int)(world.R(2, chunkJ) * (ChunkWidth - width - 1));
        int last = first + width - 1;
        int depth = GROUND_WATER_POOL_HEIGHT_MIN + (int)(world.R(3, chunkJ) * Depths);

        // The stone of recall would be left hanging over the water.
        bool drownsBirthPoint = world.BirthPointJ >= first && world.BirthPointJ <= last;
        if (last < world.Width - 1 && !drownsBirthPoint) Dig(first, last, depth);
    }

    int LuckiestOfSector(int chunk) => Enumerable.Range(chunk / SectorChunks * SectorChunks, SectorChunks)
        .Where(rival => rival < ChunkCount)
        .Select(rival => rival * ChunkWidth)
        .Where(IsSavanna)
        .MinBy(j => world.R(0, j));

    bool IsSavanna(int j) => GetBiomeType(world.G(j), j) == BiomeType.Savanna;

    void Dig(int first, int last, int depth)
    {
        int rim = Math.Min(world.G(first), world.G(last));
        float middle = (first + last) * 0.5f, halfWidth = (last - first) * 0.5f;
        for (int j = first; j <= last; j++)
        {
            float bowl = (float)Math.Cos(MathF.PI * (MathF.Abs(j - middle) / halfWidth)) * 0.5f + 0.5f;
            int bottom = Math.Max(1, rim - 2 - Round.HalfToEven(bowl * (depth - 1)));
            for (int i = bottom; i <= world.G(j); i++)
                world.Set(i, j, Fill.Earth.SolidIf(i == bottom),
                    i > bottom && i < rim ? GeneratedLiquid.Water : GeneratedLiquid.None);
        }
    }
}
