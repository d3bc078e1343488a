using Engine.Graphics;

namespace Thornveil;

[Cache]
static class LiquidArt
{
    public static readonly Material OwnLight = new("liquid/own-light", Blend.Screen);

    /// <summary>The share of all water that lies in front of the units.</summary>
    const float Veil = 0.15f;

    // What lies in front of the units; the rest is drawn by LiquidBehindUnits.
    public static Material Water => field ??= WaterOf(Veil);
    public static Material Lava => field ??= LavaOf(opacity: 0.2f);

    public static Material WaterBehind => field ??= WaterOf(1 - Veil);
    public static Material LavaBehind => field ??= LavaOf(opacity: 1);

    static Material WaterOf(float thickness)
    {
        var material = WithPatterns("liquid/water", ("ripples", "water-noise"));
        material.Values.Set("_Thickness", thickness);
        return material;
    }

    static Material LavaOf(float opacity)
    {
        var material = WithPatterns(
            "liquid/lava", ("_LavaTexture", "lava-base"), ("_DotTex1", "lava-dots-1"), ("_DotTex2", "lava-dots-2"));
        material.Values.Set("_Opacity", opacity);
        return material;
    }

    static Material WithPatterns(string shader, params (string Uniform, string Picture)[] patterns)
    {
        var material = new Material(shader);
        foreach (var (uniform, picture) in patterns) material.Values.Set(uniform, GroundArt.Pattern(picture));
        return material;
    }
}
