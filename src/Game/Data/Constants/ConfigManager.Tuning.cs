namespace Thornveil;

// The numbers of play that no table holds.
public sealed partial class ConfigManager
{
    // The reference screen in pixels, and the cells that are drawn for it: a few more than it shows.
    public const int RESOLUTION_WIDTH_STANARD = 1334;
    public const int RESOLUTION_HEIGHT_STANARD = 750;
    public const int RENDER_CAMERA_SIZE_WIDTH_STANARD = 38;
    public const int RENDER_CAMERA_SIZE_HEIGHT_STANARD = 24;

    // Creatures: spawning, and seconds between changes of mind.
    public const int NATURECREATURE_CREATE_DIST_OFFSET = 3;
    public const int NATURECREATURE_CREATE_INTERAVL = 3;
    public const int NATURECREATURE_DESTROY_OFFEST_WORLDTIME = 60;
    public const float CREATURE_AI_CHANGE_TIME_MIN = 2, CREATURE_AI_CHANGE_TIME_MAX = 10;

    // The day, in seconds of the world clock: 50 seconds make an hour.
    public const float TIME_ONE_DAY = 1200;
    public const float TIME_DAY_BEGIN = 300;

    // The player, units, bullets, light, liquids and falls.
    public const float TILE_LIGHT_SPAWN_BLOCK_SIZE_PER_STRENGTH = 3;
    public const float PLAYER_HP_REGEN_CD = 10;
    public const float PLAYER_MP_REGEN_CD = 8;
    public const float UNIT_DRAG_ON_GROUND = 20;
    public const float UNIT_MAX_VELOCITY = 40;
    public const float UNIT_CREATE_LIQUID_SPLASH_SMALL = -10;
    public const float UNIT_CREATE_LIQUID_SPLASH_MIDDLE = -20;
    public const float UNIT_CREATE_LIQUID_SPLASH_LARGE = -40;
    public const float UNIT_FLOAT_SPEED = 5;
    public const float BULLET_REMOTE_ROTATION_SPEED = 360;
    public const float LAVA_TEMPERATURE_VALUE = 1000;
    public const float WATER_TEMPERATURE_VALUE = -5;
    public const float FALL_HARM_VALUE = 2;
    public const float FALL_THRESHOLD_VALUE = -20;
}
