namespace Thornveil;

/// <summary>How the far landscape of a biome is lit and veiled. The intensity of the fog is its power.</summary>
public sealed record LandscapePalette(Vector3 FogRange, DayCurve Light, DayCurve Fog)
{
    public static LandscapePalette Of(BiomeType biome) => biome switch
    {
        BiomeType.Coast => Coast,
        BiomeType.Jungle => Jungle,
        BiomeType.Savanna => Savanna,
        BiomeType.SkyIsland => SkyIsland,
        _ => SnowMountain,
    };

    static readonly LandscapePalette Coast = new(
        FogRange: new(0, 4500, 1000),
        Light: new(
            (0, new(0.1893923f, 0.1992289f, 0.2279412f, 0), 0.5f),
            (5, new(0.362f, 0.368f, 0.364f, 0), 0.7f),
            (6, new(0.522f, 0.482f, 0.395f, 0), 1),
            (8, new(0.816f, 0.77f, 0.72f, 0), 1),
            (12, new(1, 0.9762678f, 0.9338235f, 0), 0.9f),
            (15, new(1, 0.94f, 0.853f, 0), 0.9f),
            (17, new(0.765f, 0.68f, 0.551f, 0), 0.9f),
            (18, new(0.757f, 0.627f, 0.507f, 0), 1),
            (19, new(0.589f, 0.61f, 0.512f, 0), 0.3f),
            (20, new(0.426f, 0.497f, 0.5f, 0), 0.2f)),
        Fog: new(
            (0, new(0.0484429f, 0.05147357f, 0.05882353f, 0.7019608f), 1),
            (5, new(0.122f, 0.122f, 0.11f, 0.855f), 0.8f),
            (6, new(0.419f, 0.394f, 0.339f, 0.529f), 1),
            (8, new(0.595f, 0.669f, 0.636f, 0.529f), 1.2f),
            (12, new(0.6541955f, 0.7352941f, 0.7101256f, 0.4588235f), 2),
            (15, new(0.709f, 0.721f, 0.689f, 0.459f), 1.4f),
            (17, new(0.699f, 0.671f, 0.58f, 0.667f), 1.6f),
            (18, new(0.529f, 0.439f, 0.343f, 0.667f), 1),
            (19, new(0.878f, 0.941f, 0.941f, 0.039f), 1),
            (20, new(0.111f, 0.125f, 0.118f, 0.773f), 1)));

    static readonly LandscapePalette Savanna = new(
        FogRange: new(0, 2500, 1000),
        Light: new(
            (0, new(0.1893923f, 0.1992289f, 0.2279412f, 0), 0.5f),
            (5, new(0.362f, 0.368f, 0.364f, 0), 0.7f),
            (6, new(0.353f, 0.342f, 0.319f, 0), 1),
            (8, new(0.783f, 0.731f, 0.624f, 0), 1.1f),
            (12, new(0.9852941f, 0.9370287f, 0.8331531f, 0), 1.2f),
            (15, new(1, 0.919f, 0.801f, 0), 1.1f),
            (17, new(0.949f, 0.813f, 0.607f, 0), 1),
            (18, new(0.86f, 0.683f, 0.455f, 0), 1),
            (19, new(0.589f, 0.61f, 0.512f, 0), 0.3f),
            (20, new(0.426f, 0.497f, 0.5f, 0), 0.2f)),
        Fog: new(
            (0, new(0.0484429f, 0.05147357f, 0.05882353f, 0.7019608f), 1.5f),
            (5, new(0.122f, 0.122f, 0.11f, 0.855f), 0.8f),
            (6, new(0.419f, 0.394f, 0.339f, 0.529f), 0.9f),
            (8, new(0.629f, 0.662f, 0.613f, 0.529f), 1.5f),
            (12, new(0.6018599f, 0.6764706f, 0.6533155f, 0.4588235f), 1.5f),
            (15, new(0.709f, 0.721f, 0.689f, 0.459f), 1.4f),
            (17, new(0.699f, 0.671f, 0.58f, 0.667f), 1.6f),
            (18, new(0.529f, 0.439f, 0.343f, 0.667f), 1.8f),
            (19, new(0.199f, 0.188f, 0.168f, 0.796f), 1),
            (20, new(0.111f, 0.125f, 0.118f, 0.773f), 1)));

    static readonly LandscapePalette Jungle = new(
        FogRange: new(0, 3000, 1000),
        Light: new(
            (0, new(0.1893923f, 0.1992289f, 0.2279412f, 0), 0.5f),
            (5, new(0.362f, 0.368f, 0.364f, 0), 0.7f),
            (6, new(0.397f, 0.384f, 0.356f, 0), 1),
            (8, new(0.713f, 0.671f, 0.561f, 0), 1),
            (12, new(0.9852941f, 0.9370287f, 0.8331531f, 0), 1),
            (15, new(0.912f, 0.84f, 0.737f, 0), 0.8f),
            (17, new(0.941f, 0.839f, 0.685f, 0), 0.5f),
            (18, new(0.86f, 0.683f, 0.455f, 0), 0.5f),
            (19, new(0.589f, 0.61f, 0.512f, 0), 0.3f),
            (20, new(0.426f, 0.497f, 0.5f, 0), 0.2f)),
        Fog: new(
            (0, new(0.0484429f, 0.05147357f, 0.05882353f, 0.7019608f), 1.5f),
            (5, new(0.122f, 0.122f, 0.11f, 0.855f), 0.8f),
            (6, new(0.375f, 0.382f, 0.306f, 0.529f), 0.9f),
            (8, new(0.592f, 0.618f, 0.559f, 0.529f), 1),
            (12, new(0.4537738f, 0.5661765f, 0.5289673f, 1), 1.7f),
            (15, new(0.379f, 0.5f, 0.417f, 0.71f), 1.4f),
            (17, new(0.647f, 0.662f, 0.506f, 0.518f), 1.3f),
            (18, new(0.608f, 0.61f, 0.444f, 0.667f), 1.8f),
            (19, new(0.199f, 0.188f, 0.168f, 0.796f), 1),
            (20, new(0.111f, 0.125f, 0.118f, 0.773f), 1)));

    static readonly LandscapePalette SnowMountain = new(
        FogRange: new(400, 4500, 500),
        Light: new(
            (0, new(0.1893923f, 0.1992289f, 0.2279412f, 0), 0.5f),
            (5, new(0.362f, 0.368f, 0.319f, 0), 0.7f),
            (6, new(0.353f, 0.342f, 0.319f, 0), 1),
            (8, new(0.859f, 0.86f, 0.74f, 0), 1.3f),
            (12, new(1, 0.9918864f, 0.9264706f, 0), 1.3f),
            (15, new(0.991f, 1, 0.838f, 0), 1.1f),
            (17, new(0.904f, 0.868f, 0.718f, 0), 1),
            (18, new(0.794f, 0.757f, 0.636f, 0), 1),
            (19, new(0.589f, 0.61f, 0.512f, 0), 0.3f),
            (20, new(0.426f, 0.497f, 0.5f, 0), 0.2f)),
        Fog: new(
            (0, new(0.0484429f, 0.05147357f, 0.05882353f, 0.7019608f), 1.5f),
            (5, new(0.122f, 0.122f, 0.11f, 0.855f), 1.2f),
            (6, new(0.338f, 0.434f, 0.329f, 0.529f), 1.3f),
            (8, new(0.552f, 0.676f, 0.568f, 0.529f), 1.5f),
            (12, new(0.6841479f, 0.8382353f, 0.774475f, 0.1921569f), 1.7f),
            (15, new(0.63f, 0.772f, 0.737f, 0.329f), 1.4f),
            (17, new(0.699f, 0.695f, 0.58f, 0.478f), 2),
            (18, new(0.529f, 0.501f, 0.343f, 0.667f), 1.8f),
            (19, new(0.18f, 0.173f, 0.212f, 0.573f), 1.5f),
            (20, new(0.111f, 0.125f, 0.118f, 0.773f), 1.3f)));

    /// <summary>The savanna, in the cold light of the heights.</summary>
    static readonly LandscapePalette SkyIsland = SnowMountain with { FogRange = Savanna.FogRange };
}
