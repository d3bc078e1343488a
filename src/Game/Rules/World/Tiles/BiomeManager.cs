namespace Thornveil;

/// <summary>
/// Names the biome of a cell. Biomes are fixed bands of columns, mirrored about the snow mountain in the middle, with
/// hell at the bottom, the underground below each column's ground row, and one island in the sky.
/// </summary>
public static class BiomeManager
{
    // Each band runs from its MIN up to, but not including, its MAX.
    public const ushort COAST_LEFT_MIN = 0, COAST_LEFT_MAX = 256;
    public const ushort SAVANNA_LEFT_MIN = 256, SAVANNA_LEFT_MAX = 640;
    public const ushort JUNGLE_LEFT_MIN = 640, JUNGLE_LEFT_MAX = 896;
    public const ushort SNOW_MOUNTAIN_MIN = 896, SNOW_MOUNTAIN_MAX = 1664;
    public const ushort JUNGLE_RIGHT_MIN = 1664, JUNGLE_RIGHT_MAX = 1920;
    public const ushort SAVANNA_RIGHT_MIN = 1920, SAVANNA_RIGHT_MAX = 2304;
    public const ushort COAST_RIGHT_MIN = 2304, COAST_RIGHT_MAX = 2560;

    public const ushort HELL_HEIGHT = 150;
    public const int SkyIslandFirstRow = 400, SkyIslandLastRow = 479, SkyIslandFirstColumn = 266, SkyIslandLastColumn = 606;

    const int CoastDepth = 20;
    const int InsideSnowMountainFirstRow = 300;

    public static BiomeType GetBiomeType(int posI, int posJ) => GetBiomeType(posI, posJ, TileManager.groundHeightArray);

    public static BiomeType GetBiomeType(int posI, int posJ, ReadOnlySpan<ushort> groundHeightArray)
    {
        if (IsHell(posI, posJ)) return BiomeType.Hell;
        int ground = GroundRow(posJ, groundHeightArray);
        if (IsCoast(posI, posJ, ground)) return BiomeType.Coast;
        if (IsInSideSnowMountain(posI, posJ, ground)) return BiomeType.InSideSnowMountain;
        if (posI < ground) return BiomeType.UnderGround;
        if (IsSkyIsland(posI, posJ)) return BiomeType.SkyIsland;
        return BandOf(posJ) ?? BiomeType.UnderGround;
    }

    public static BiomeType GetSurfaceBiomeTypeByJ(int posJ) => BandOf(posJ) ?? BiomeType.SnowMountain;

    /// <summary>The biome of the landscape behind the cell, however deep the cell lies.</summary>
    public static BiomeType GetBackgroundBiomeType(int posI, int posJ) =>
        IsSkyIsland(posI, posJ) ? BiomeType.SkyIsland : GetSurfaceBiomeTypeByJ(posJ);

    public static bool IsHell(int posI, int posJ) => posI < HELL_HEIGHT;

    public static bool IsCoast(int posI, int posJ) => IsCoast(posI, posJ, GroundRow(posJ));

    public static bool IsInSideSnowMountain(int posI, int posJ) => IsInSideSnowMountain(posI, posJ, GroundRow(posJ));

    public static bool IsUnderGround(int posI, int posJ) =>
        posI < GroundRow(posJ) && GetBiomeType(posI, posJ) == BiomeType.UnderGround;

    public static bool IsSavanna(int posI, int posJ) => IsSurfaceOf(BiomeType.Savanna, posI, posJ);

    public static bool IsJungle(int posI, int posJ) => IsSurfaceOf(BiomeType.Jungle, posI, posJ);

    public static bool IsSnowMountain(int posI, int posJ) => IsSurfaceOf(BiomeType.SnowMountain, posI, posJ);

    public static bool IsSkyIsland(int posI, int posJ) =>
        posI is >= SkyIslandFirstRow and <= SkyIslandLastRow && posJ is >= SkyIslandFirstColumn and <= SkyIslandLastColumn;

    static bool IsCoast(int posI, int posJ, int ground) => BandOf(posJ) == BiomeType.Coast && posI >= ground - CoastDepth;

    static bool IsInSideSnowMountain(int posI, int posJ, int ground) =>
        BandOf(posJ) == BiomeType.SnowMountain && posI >= InsideSnowMountainFirstRow && posI < ground;

    static bool IsSurfaceOf(BiomeType band, int posI, int posJ) => BandOf(posJ) == band && posI >= GroundRow(posJ);

    /// <summary>The band of a column; null beyond the last one.</summary>
    public static BiomeType? BandOf(int posJ) => posJ switch
    {
        < COAST_LEFT_MIN or >= COAST_RIGHT_MAX => null,
        < COAST_LEFT_MAX or >= COAST_RIGHT_MIN => BiomeType.Coast,
        < SAVANNA_LEFT_MAX or >= SAVANNA_RIGHT_MIN => BiomeType.Savanna,
        < JUNGLE_LEFT_MAX or >= JUNGLE_RIGHT_MIN => BiomeType.Jungle,
        _ => BiomeType.SnowMountain,
    };

    static int GroundRow(int posJ) => GroundRow(posJ, TileManager.groundHeightArray);

    /// <summary>Whoever has strayed past the world's edge is judged by the nearest column.</summary>
    static int GroundRow(int posJ, ReadOnlySpan<ushort> rows) => rows.IsEmpty ? 0 : rows[Math.Clamp(posJ, 0, rows.Length - 1)];
}
