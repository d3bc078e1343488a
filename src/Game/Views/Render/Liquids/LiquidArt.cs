using Engine.Graphics;

namespace Thornveil;

[Cache]
static class LiquidArt
{
    public static readonly Material OwnLight = new("liquid/own-light", Blend.Screen);

    public static Material Water => field ??= WithPatterns("liquid/water", ("ripples", "water-noise"));

    public static Material Lava =>
        field ??= WithPatterns("liquid/lava", ("_LavaTexture", "lava-base"), ("_DotTex1", "lava-dots-1"),
            ("_DotTex2", "lava-dots-2"));

    static Material WithPatterns(string shader, params (string Uniform, string Picture)[] patterns)
    {
        var material = new Material(shader);
        foreach (var (uniform, picture) in patterns) material.Values.Set(uniform, GroundArt.Pattern(picture));
        return material;
    }
}
