using static Thornveil.ConfigManager;
using static Thornveil.TileStateConst;

namespace Thornveil.WorldGeneration;

/// <summary>
/// A slab of ice and frozen earth high over the left savanna. It is not a stage of a new world: it is raised in an existing
/// one, so its cells change as those of a running game do.
/// </summary>
sealed class SkyIsland(TileManager tiles, uint seed)
{
    const int FirstJ = SKY_SPACE_ISLAND_J_MIN, LastJ = SKY_SPACE_ISLAND_J_MAX;
    const int FirstI = SKY_SPACE_ISLAND_I_MIN, LimitI = SKY_SPACE_ISLAND_I_MAX;
    const int BareLeft = 5, BareRight = 6;
    const float SunflowersBelow = 0.105f, WheatBelow = 0.255f, FruitTreesBelow = 0.285f;
    const uint HeightStream = 70001, PlantStream = 88001;

    static readonly Block Ice = new(TileTypeConst.Stone, STONE_ICE);
    static readonly Block Soil = new(TileTypeConst.MudIce, MUD_ICE_NORMAL), Turf = new(TileTypeConst.MudIce, MUD_ICE_TURF);

    public void Generate()
    {
        if (!tiles.Grid[LimitI, LastJ].Exists)
        {
            Debug.LogWarning($"天空岛矩形越界 已跳过 jMax={LastJ} iMax={LimitI} 图宽={tiles.Width} 图高={tiles.Height}");
            return;
        }

        var (heights, depths) = DrawProfile();
        for (int j = FirstJ; j <= LastJ; j++)
        {
            int soil = (int)(5 + 3 * depths[j - FirstJ]);
            for (int i = FirstI; i < LimitI; i++) Lay(i, j, BlockAt(i, j, TopOf(j) - i, soil));
        }

        // Only now, because a plant may be wider than its column.
        var plants = new XorShift32(seed + PlantStream);
        for (int j = FirstJ + BareLeft; j <= LastJ - BareRight; j++) Sow(TopOf(j) + 1, j, plants.NextFloat());
        Debug.Log($"天空岛单片区域生成完成 seed={seed} 横轴J区间 {FirstJ}~{LastJ} 纵轴I区间 {FirstI}~{LimitI - 1} " +
            $"地表约在I {LimitI - 10}~{LimitI - 1}");

        int TopOf(int j) => (int)(LimitI - 10 + 2.7f + heights[j - FirstJ] * 3.6f);
    }

    (float[] Heights, float[] Depths) DrawProfile()
    {
        var random = new XorShift32(seed + HeightStream);
        float[] heights = new float[LastJ - FirstJ + 33], depths = new float[heights.Length];
        for (int x = 0; x < heights.Length; x++)
        {
            heights[x] = random.NextFloat() * random.NextFloat();
            depths[x] = random.NextFloat();
        }
        for (int round = 0; round < 5; round++)
        {
            heights = Smoothed(heights);
            depths = Smoothed(depths);
        }
        return (heights, depths);
    }

    static float[] Smoothed(float[] values)
    {
        float[] smoothed = new float[values.Length];
        for (int x = 0; x < values.Length; x++)
        {
            float left = values[Math.Max(x - 1, 0)], right = values[Math.Min(x + 1, values.Length - 1)];
            smoothed[x] = (left + values[x] + right) / 3;
        }
        return smoothed;
    }

    Block BlockAt(int i, int j, int depth, int soil)
    {
        if (depth < 0 || IsCave(i, j, depth)) return Blocks.Air;
        if (depth <= soil) return depth == 0 ? Turf : Soil;
        return Noise.Perlin(seed * 0.0001f + j * 0.1f, i * 0.1f) switch
        {
            < 0.09f => Blocks.Ore(ORE_RUBY_BLOCK),
            < 0.11f => Blocks.Ore(ORE_EMERALD_BLOCK),
            < 0.13f => Blocks.Ore(ORE_GOLD_BLOCK),
            _ => Ice,
        };
    }

    bool IsCave(int i, int j, int depth) => depth >= 8 && i <= LimitI - 15
        && Noise.Perlin(seed * 0.001f + i * 0.12f, j * 0.12f) > (depth == 8 ? 0.9f : 0.73f);

    void Lay(int i, int j, Block tile)
    {
        tiles.SetTile(i, j, tile.Type, tile.State);
        tiles.SetWallTypeAndState(i, j, WallTypeConst.Empty, 0);
    }

    void Sow(int i, int j, float draw)
    {
        if (draw >= FruitTreesBelow) return;
        byte state = draw switch
        {
            < SunflowersBelow => SUNFLOWER_LV1,
            < WheatBelow => WHEAT_LV1,
            _ => FROST_FRUIT_TREE_LV1,
        };
        var plant = new Footprint(tiles.Grid[i, j], Blocks.Plant(state).Data);
        if (!plant.Cells.All(cell => cell.IsEmpty)) return;
        foreach (var cell in plant.Cells) Lay(cell.I, cell.J, Blocks.Plant(state));
        if (plant.IsLarge) plant.Link();
    }
}
