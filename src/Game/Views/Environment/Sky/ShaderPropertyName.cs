using Engine.Graphics;

namespace Thornveil;

/// <summary>The global values by which sky and landscape are coloured. Each pair is a colour and its strength.</summary>
public static class ShaderPropertyName
{
    public const string COLOR_SKY = "_Color_Sky", INTENSITY_SKY = "_Intensity_Sky";
    public const string COLOR_HORIZON = "_Color_Horizon", INTENSITY_HORIZON = "_Intensity_Horizon";
    public const string GLOWCOLOR_PLANET = "_GlowColor_Planet", GLOWPOWER_PLANET = "_GlowPower_Planet";
    public const string COLOR_CLOUD_1 = "_Color_Cloud_1", COLORPOWER_CLOUD = "_ColorPower_Cloud";
    public const string COLOR_CLOUD_2 = "_Color_Cloud_2", COLOR_CLOUD_3 = "_Color_Cloud_3";
    public const string GLOWCOLOR_CLOUD = "_GlowColor_Cloud", GLOWPOWER_CLOUD = "_GlowPower_Cloud";
    public const string COLOR_LIGHT = "_LightColor_Dir", INTENSITY_LIGHT = "_LightIntensity_Dir";
    public const string COLOR_FOG = "_FogColor", POWER_FOG = "_FogPower";
    public const string COLOR_AMBIENTFOG = "_AmbientFogColor", POWER_AMBIENTFOG = "_AmbientFogPower";

    /// <summary>Where the sun stands, or by night the moon, in the view of the <see cref="BgCamera"/>.</summary>
    public const string PLANETPOS = "_PlanetPos";

    /// <summary>How much of the glow around it is seen, from 0 to 1.</summary>
    public const string PLANETGLOW = "planetGlow";

    /// <summary>The distances at which fog begins and is whole, then <see cref="PLANETPOS"/>.</summary>
    public const string PARAMS_FOG = "_FogParams";

    /// <summary>From this distance on the air shines around the sun.</summary>
    public const string DISTANCE_AMBIENTFOG = "_AmbientFogDis";

    public static ShaderValues Set(this ShaderValues values, string colorName, string strengthName, Shade shade) =>
        values.Set(colorName, shade.Color).Set(strengthName, shade.Intensity);
}
