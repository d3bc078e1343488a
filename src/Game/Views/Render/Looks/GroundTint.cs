using Engine.Graphics;
using static Thornveil.BiomeManager;

namespace Thornveil;

/// <summary>
/// Earth and turf are drawn once, in the colours of a meadow; each biome tints them. See the shader "doubled-tint" for
/// how a tint can brighten too.
/// </summary>
public sealed class GroundTint
{
    /// <summary>Columns to either side over which one biome's colour becomes the next one's.</summary>
    const int Blend = 16;

    public static readonly PackedColor Neutral = new(128, 128, 128, 255);

    public static readonly GroundTint Earth = new(drawn: "#96603F", savanna: "#B5713F", jungle: "#86583F", snow: "#8C6450");
    public static readonly GroundTint Turf = new(drawn: "#6FC043", savanna: "#9DB63C", jungle: "#4FB04C", snow: "#62B47C");

    readonly Vector4 savanna, jungle, snow;
    readonly Dictionary<int, PackedColor> byColumn = [];

    GroundTint(string drawn, string savanna, string jungle, string snow)
    {
        var from = Color.Parse(drawn).ToVector();
        this.savanna = Towards(savanna);
        this.jungle = Towards(jungle);
        this.snow = Towards(snow);

        Vector4 Towards(string wanted)
        {
            var to = Color.Parse(wanted).ToVector();
            return Vector4.Min(to / from, Vector4.One) + Vector4.Max(to - from, Vector4.Zero) / from.Y;
        }
    }

    public PackedColor At(int column)
    {
        if (byColumn.TryGetValue(column, out var known)) return known;
        var sum = Vector4.Zero;
        for (int near = column - Blend; near < column + Blend; near++)
            sum += GetSurfaceBiomeTypeByJ(Math.Max(near, 0)) switch
            {
                BiomeType.Savanna => savanna,
                BiomeType.Jungle => jungle,
                BiomeType.SnowMountain => snow,
                _ => Vector4.One,
            };
        return byColumn[column] = Color.FromVector(sum / (2 * Blend) / 2).WithAlpha(1);
    }
}
