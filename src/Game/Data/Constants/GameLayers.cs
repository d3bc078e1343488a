namespace Thornveil;

/// <summary>The depth of each drawing layer of the world; smaller is in front.</summary>
public static class GameLayers
{
    public const int BG_LAYER = 20;
    public const int BG_FRONT_LAYER = 10;
    public const float WEATHER_BACK_LAYER = 3;
    public const int WALL_LAYER = 2;
    public const int TILE_BACK_LAYER = 1;
    public const int CREATURE_PRISONED_LAYER = 0;
    public const float CREATURE_PRISONED_Z = -0.62f;
    public const int FX_BACK_LAYER = -1;
    public const int ITEM_LAYER = -10;
    public const int CREATURE_LAYER = -50;
    public const int PLAYER_LAYER = -100;
    public const int LIQUID_LAYER = -150;
    public const int TILE_FRONT_LAYER = -200;
    public const int PREVIEW_LAYER = -250;
    public const int FX_FRONT_LAYER = -300;
    public const int LIGHT_CURTAIN_LAYER = -850;
    public const int CANVAS_LAYER = -900;
    public const int CAMERA_LAYER = -1000;

    const float CoefficientsPerDepth = -10000;

    /// <summary>Units of one layer never share a depth: a larger coefficient stands slightly in front.</summary>
    public static float GetPosZ(float coefficient, int layer) => layer + coefficient / CoefficientsPerDepth;

    public static float GetPrisonedPosZ(float unitIdCoefficient) =>
        CREATURE_PRISONED_Z + unitIdCoefficient / CoefficientsPerDepth;
}
