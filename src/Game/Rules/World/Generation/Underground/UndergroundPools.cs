using static Thornveil.ConfigManager;

namespace Thornveil.WorldGeneration;

/// <summary>Lenses of lava at the bottom of the world, and water in hollows of the caves above. Mines stay dry.</summary>
sealed class UndergroundPools(WorldDraft world, MinePlan mines)
{
    const int ChunkSize = UNDERGROUND_LIQUID_POOL_CHUNK_WIDTH;
    const int MaxTries = 16;
    const int MinPoolWidth = 6, MinPoolDepth = 3, MaxPoolDepth = 9;

    int ChunkColumns => world.Width / ChunkSize;

    public int ChunkCount => UNDERGROUND_LIQUID_POOL_DEPTH / ChunkSize * ChunkColumns;

    public void FloodChunk(int chunk)
    {
        int chunkI = chunk / ChunkColumns * ChunkSize, chunkJ = chunk % ChunkColumns * ChunkSize;
        if (chunkI + ChunkSize > world.G(chunkJ) || mines.Touches(chunkI, chunkJ, ChunkSize)) return;

        float luck = world.R(chunkI + 1, chunkJ);
        bool isDeep = chunkI < UNDERGROUND_LAVA_POOL_POS_I;
        if (isDeep && luck < UNDERGROUND_LAVA_POOL_RATE) PourLava(chunkI, chunkJ, luck);
        else if (!isDeep && luck < UNDERGROUND_WATER_POOL_RATE) SeekHollow(chunkI, chunkJ, luck);
    }

    void PourLava(int chunkI, int chunkJ, float luck)
    {
        int centreI = chunkI + ChunkSize / 2 + (int)(6 * world.R(chunkI, chunkJ));
        int centreJ = chunkJ + ChunkSize / 2 + (int)(6 * luck) - 3;
        int height = UNDERGROUND_LAVA_POOL_HEIGHT_MIN + (int)(UNDERGROUND_LAVA_POOL_HEIGHT_RANGE * world.R(centreI - 3, centreJ));
        int width = UNDERGROUND_LAVA_POOL_WIDTH_MIN + (int)(UNDERGROUND_LAVA_POOL_WIDTH_RANGE * world.R(centreI - 2, centreJ));
        int bottom = centreI - 3 - height / 2, left = centreJ - width / 2;

        for (int j = left; j < left + width; j++)
        {
            int floor = world.R(centreI - 1, j) < 0.5f ? 1 : 2;
            float fromCentre = (float)Math.Abs(centreJ - j) / (width / 2);
            int lava = (int)((1 - fromCentre) * (height - floor));
            for (int row = 0; row < height; row++)
            {
                if (row < height - lava) world.Set(bottom + row, j, Fill.Rock, GeneratedLiquid.None);
                else world.Set(bottom + row, j, Fill.Rock.Hollow, GeneratedLiquid.Lava);
            }
        }
    }

    /// <summary>Tries the cave floors inside the chunk, beginning somewhere and wrapping round.</summary>
    void SeekHollow(int chunkI, int chunkJ, float luck)
    {
        const int Inner = ChunkSize - 2;
        int firstRow = (int)(world.R(chunkI, chunkJ) * Inner), firstColumn = (int)(luck * Inner);
        for (int n = 0, tries = 0; n < Inner * Inner && tries < MaxTries; n++)
        {
            int i = chunkI + 1 + (n / Inner + firstRow) % Inner, j = chunkJ + 1 + (n + firstColumn) % Inner;
            if (!world.IsOpen(i, j) || !world.IsMudOrStone(i - 1, j)) continue;

            var rows = MeasureHollow(i, j, chunkI + ChunkSize, chunkJ);
            if (rows.Count >= MinPoolDepth && rows[^1].Right - rows[^1].Left + 1 >= MinPoolWidth)
            {
                PourWater(i, rows);
                return;
            }
            tries++;
        }
    }

    /// <summary>The rows above a floor for as long as they widen and are closed on both sides within the chunk.</summary>
    List<(int Left, int Right)> MeasureHollow(int floorI, int j, int limitI, int chunkJ)
    {
        var rows = new List<(int Left, int Right)>();
        for (int i = floorI; i < limitI && rows.Count < MaxPoolDepth && world.IsOpen(i, j); i++)
        {
            int left = j, right = j;
            while (left > chunkJ && world.IsOpen(i, left - 1)) left--;
            while (right < chunkJ + ChunkSize - 1 && world.IsOpen(i, right + 1)) right++;

            if (left == chunkJ || right == chunkJ + ChunkSize - 1) break;
            if (rows is [.., var below] && (left > below.Left || right < below.Right)) break;
            rows.Add((left, right));
        }
        return rows;
    }

    void PourWater(int floorI, List<(int Left, int Right)> rows)
    {
        foreach (var (n, (left, right)) in rows.Index())
            for (int i = floorI + n, j = left; j <= right; j++)
            {
                if (world.IsOpen(i - 1, j)) world.Set(i - 1, j, Fill.Rock);
                world.Set(i, j, Fill.Rock.Hollow, n == rows.Count - 1 ? GeneratedLiquid.PartialWater : GeneratedLiquid.Water);
            }
    }
}
