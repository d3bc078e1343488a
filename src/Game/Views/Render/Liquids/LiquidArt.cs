using Engine.Graphics;

namespace Thornveil;

[Cache]
static class LiquidArt
{
    public static readonly Material OwnLight = new("liquid/own-light", Blend.Screen);

    public static Material Water => field ??= WithPatterns("liquid/water", ("ripples", "water-noise"));

    /// <summary>What lies in front of the units; <see cref="LavaBehindUnits"/> hides the rest of the world.</summary>
    public static Material Lava => field ??= LavaOf(opacity: 0.2f);

    public static Material SolidLava => field ??= LavaOf(opacity: 1);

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
