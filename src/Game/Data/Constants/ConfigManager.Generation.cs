namespace Thornveil;

// The numbers behind a generated world. I is a row, counted from the bottom; J is a column.
public sealed partial class ConfigManager
{
    // Ground and coast.
    public const ushort GROUND_RANDOM_MAX_HEIGHT = 330;
    public const ushort GROUND_RANDOM_MIN_HEIGHT = 300;
    public const ushort COAST_SAND_HEIGHT_MIN = 2, COAST_SAND_HEIGHT_MAX = 5;
    public const ushort COAST_SAND_WIDTH = 5;
    public const ushort COAST_GROUND_HEIGHT_OFFSET = 20;
    public const ushort COAST_TRANSITION_WIDTH = 30;
    public const ushort COAST_CAVE_HEIGHT = 10;
    public const ushort COAST_CAVE_HEIGHT_OFFSET = 10;
    public const ushort COAST_CAVE_CENTER_DISTANCE = 10;
    public const ushort COAST_PILLAR_COUNT_MIN = 10, COAST_PILLAR_COUNT_MAX = 15;
    public const float COAST_PILLAR_WIDTH_COEFFICIENT = 0.7f;
    public const ushort COAST_PILLAR_MUD_HEIGHT_MIN = 5, COAST_PILLAR_MUD_HEIGHT_MAX = 7;

    // The giant trees of the jungle.
    public const ushort JUNGLE_TREE_COUNT_MIN = 5;
    public const ushort JUNGLE_TREE_HEIGHT_MIN = 75, JUNGLE_TREE_HEIGHT_MAX = 130;
    public const float JUNGLE_TREE_WIDTH_COEFFICIENT_MIN = 0.6f;
    public const ushort JUNGLE_TREE_THICKNESS_MIN = 2, JUNGLE_TREE_THICKNESS_MAX = 5;
    public const ushort JUNGLE_TREE_DEPTH = 15;
    public const ushort JUNGLE_TREE_BRANCH_HEIGHT_MIN = 10;
    public const ushort JUNGLE_TREE_BRANCH_CHUNK_HEIGHT = 15;
    public const ushort JUNGLE_TREE_BRANCH_LEN_MIN = 4, JUNGLE_TREE_BRANCH_LEN_MAX = 11;
    public const ushort JUNGLE_TREE_BRANCH_NODE_COUNT_MAX = 3;

    // The snow mountain.
    public const ushort SNOW_MOUNTAIN_HALF_LEFT = 1068;
    public const ushort SNOW_MOUNTAIN_TOP_LEFT = 1240;
    public const ushort SNOW_MOUNTAIN_TOP_RIGHT = 1320;
    public const ushort SNOW_MOUNTAIN_HALF_RIGHT = 1492;
    public const ushort SNOW_MOUNTAIN_TOP_HEIGHT = 470;
    public const ushort SNOW_MOUNTAIN_STEP_COUNT_MIN = 20;
    public const ushort SNOW_MOUNTAIN_SNOW_THICKNESS_MIN = 1, SNOW_MOUNTAIN_SNOW_THICKNESS_MAX = 11;

    // Ores: the size of a vein, the highest row, the share of cells.
    public const int COAL_GROUP = 12;
    public const float COAL_RATE = 0.006f;
    public const int IRON_GROUP = 6;
    public const float IRON_RATE = 0.003f;
    public const int SLIVER_GROUP = 8, SLIVER_IMAX = 160;
    public const float SLIVER_RATE = 0.002f;
    public const int GOLD_GROUP = 8, GOLD_IMAX = 100;
    public const float GOLD_RATE = 0.001f;
    public const int GEM_GROUP = 8, GEM_IMAX = 100;
    public const float GEM_RATE = 0.001f;

    // Pools.
    public const int GROUND_WATER_POOL_INTERVAL = 32;
    public const int GROUND_WATER_POOL_SECTOR_CHUNK_COUNT = 8;
    public const short GROUND_WATER_POOL_WIDTH_MIN = 10, GROUND_WATER_POOL_WIDTH_MAX = 25;
    public const short GROUND_WATER_POOL_HEIGHT_MIN = 4, GROUND_WATER_POOL_HEIGHT_MAX = 7;
    public const int UNDERGROUND_LIQUID_POOL_DEPTH = 256;
    public const int UNDERGROUND_LIQUID_POOL_CHUNK_WIDTH = 32;
    public const float UNDERGROUND_WATER_POOL_RATE = 0.1f;
    public const int UNDERGROUND_LAVA_POOL_POS_I = 40;
    public const float UNDERGROUND_LAVA_POOL_RATE = 0.75f;
    public const int UNDERGROUND_LAVA_POOL_WIDTH_MIN = 15;
    public const int UNDERGROUND_LAVA_POOL_WIDTH_RANGE = 10;
    public const int UNDERGROUND_LAVA_POOL_HEIGHT_MIN = 8;
    public const int UNDERGROUND_LAVA_POOL_HEIGHT_RANGE = 4;

    // Mines, caves and sky islands.
    public const ushort MINE_AREA_DEPTH_MAX = 370, MINE_AREA_DEPTH_MIN = 130;
    public const ushort MINE_AREA_DEPTH_MIN_CHUNK_COUNT = 3;
    public const ushort MINE_AREA_DEPTH_MAX_CHUNK_COUNT = 27;
    public const ushort MINE_AREA_CHUNK_HEIGHT = 5;
    public const ushort MINE_AREA_CHUNK_WIDTH = 9;
    public const float Mine_AREA_DECORATE_PROBABILITY = 0.4f;
    public const short Mine_AREA_CHEST_RANDOM_COUNT = 25;
    public const float UNDER_GROUND_CAVE_GAP = 8;
    public const float UNDER_GROUND_COAST_OFFSET_MIN = 1, UNDER_GROUND_COAST_OFFSET_MAX = 3;
    public const ushort UNDER_GROUND_HEIGHT_OFFSET = 10;
    public const ushort WORLD_CENTER_J = 1280;
    public const int SKY_SPACE_ISLAND_J_MIN = 266, SKY_SPACE_ISLAND_J_MAX = 606;
    public const int SKY_SPACE_ISLAND_I_MIN = 400, SKY_SPACE_ISLAND_I_MAX = 480;

    // Vegetation and rune stones.
    public const ushort SAVANNA_VEGETATION_DENSITY = 10, SAVANNA_VEGETATION_RANDOM_RANGE = 5;
    public const ushort UNDERGROUND_VEGETATION_DENSITY = 2;
    public const float UNDERGROUND_VEGETATION_PROBABILITY = 0.1f;
    public const float RUNE_STONE_EARTH_PROBABILITY = 0.1f;
    public const float RUNE_STONE_WIND_PROBABILITY = 0.1f;
    public const float RUNE_STONE_FIRE_PROBABILITY = 0.1f;
    public const float RUNE_STONE_WATER_PROBABILITY = 0.1f;
}
