namespace Thornveil;

// Numbers that nothing reads: changing one changes nothing.
public sealed partial class ConfigManager
{
    public const float TIME_EARLY_MORNING = 250;
    public const float TIME_NOON = 600;
    public const float TIME_DUSK = 900;
    public const float TIME_NIGHT_BEGIN = 950;
    public const int PLAYER_INTERACTIVE_DISTANCE_X = 3, PLAYER_INTERACTIVE_DISTANCE_Y = 3;
    public const float PLATFORM_RISE_SPEED = 0.2f;
    public const float UNIT_MAX_SATIETY = 100;
    public const float UNIT_ATTACK_RECT_OFFSET_COEFFICIENT = 0.25f;
    public const float FALL_DAMAGE_BASE_HEIGHT_TILES = 4;
    public const float FALL_DAMAGE_BASE_THRESHOLD = 20;
    public const float FALL_DAMAGE_MIN_HEIGHT_TILES = 4;
    public const ushort JUNGLE_TREE_COUNT_MAX = 5;
    public const float JUNGLE_TREE_WIDTH_COEFFICIENT_MAX = 0.6f;
    public const ushort JUNGLE_TREE_BRANCH_HEIGHT_MAX = 10;
    public const ushort JUNGLE_TREE_BRANCH_NODE_COUNT_MIN = 0;
    public const ushort SNOW_MOUNTAIN_STEP_COUNT_MAX = 20;
    public const short GROUND_WATER_POOL_SAND_WIDTH_MAX = 5;
    public const int UNDERGROUND_LIQUID_POOL_CHUNK_WIDTH_HALF = 16;
    public const int UNDERGROUND_LIQUID_POOL_CHUNK_HEIGHT = 32, UNDERGROUND_LIQUID_POOL_CHUNK_HEIGHT_HALF = 16;
    public const int UNDERGROUND_WATER_POOL_WIDTH_MIN = 10, UNDERGROUND_WATER_POOL_WIDTH_MAX = 25;
    public const int UNDERGROUND_WATER_POOL_WIDTH_RANGE = 15;
    public const int UNDERGROUND_WATER_POOL_HEIGHT_MIN = 4, UNDERGROUND_WATER_POOL_HEIGHT_MAX = 8;
    public const int UNDERGROUND_WATER_POOL_HEIGHT_RANGE = 4;
    public const int UNDERGROUND_LAVA_POOL_WIDTH_MAX = 25;
    public const int UNDERGROUND_LAVA_POOL_HEIGHT_MAX = 12;
    public const ushort MINE_AREA_Y_LIFT = 90;
    public const float Mine_AREA_LIGHT_PROBABILITY = 0.5f;
    public const float Mine_AREA_LIGHT_OPEN_PROBABILITY = 0.5f;
    public const ushort COAST_VEGETATION_DENSITY = 10, COAST_VEGETATION_RANDOM_RANGE = 5;
    public const ushort JUNGLE_VEGETATION_DENSITY = 10, JUNGLE_VEGETATION_RANDOM_RANGE = 5;
    public const ushort SNOWMOUNTAIN_VEGETATION_DENSITY = 10, SNOWMOUNTAIN_VEGETATION_RANDOM_RANGE = 5;
    public const ushort UNDERGROUND_VEGETATION_RANDOM_RANGE = 1;
}
