using Engine.Storage;
using ThornveilWorldSystem;

namespace Thornveil;

public readonly record struct WorldSize(short Height, short Width)
{
    public static readonly WorldSize Standard = new(512, 2560);

    public int Cells => Height * Width;
}

public sealed partial class MainManager
{
    public const short MinWorldGridAxis = 32, MaxWorldGridAxis = 8192;

    /// <summary>The preference with which the owner of a large machine allows larger worlds.</summary>
    public const string MaxWorldCellsKey = "MaxWorldCells";

    const int DefaultMaxWorldCells = 8_000_000;

    WorldSize worldSize = Main.Instance?.StartWorldSize ?? WorldSize.Standard;

    public short WorldSizeHeight => worldSize.Height;
    public short WorldSizeWidth => worldSize.Width;

    /// <summary>
    /// The size that a request comes to, with each side brought into range. False, with the reason in words for the
    /// player, when it has too many cells: the longest sides together would take gigabytes, and a host may ask for them.
    /// </summary>
    public static bool TryLimitWorldSize(int worldHeight, int worldWidth, out WorldSize size, out string refusal)
    {
        size = new(Clamp(worldHeight), Clamp(worldWidth));
        int mostCells = Preferences.GetInt(MaxWorldCellsKey, DefaultMaxWorldCells);
        refusal = size.Cells <= mostCells ? "" : $"世界太大：{size.Height}×{size.Width} 超过了 {mostCells} 格的上限";
        return refusal == "";

        static short Clamp(int side) => (short)Math.Clamp(side, MinWorldGridAxis, MaxWorldGridAxis);
    }

    public static bool ReconfigureWorldTileGridForMultiplayer(int worldHeight, int worldWidth) =>
        ReconfigureWorldTileGrid(worldHeight, worldWidth, "联机进图");

    /// <summary>True when the grid was rebuilt; false when it has that size already or the size is refused.</summary>
    public static bool ReconfigureWorldTileGrid(int worldHeight, int worldWidth, string reason = "动态世界")
    {
        if (Instance is not { } main) return Refuse("Instance 为空");
        if (!TryLimitWorldSize(worldHeight, worldWidth, out var size, out string refusal)) return Refuse(refusal);
        if (size == main.worldSize) return false;

        Switch<TileInitializationSystemGroup>(false);
        main.TileManager?.Dispose();
        main.worldSize = size;
        if (World.Default is { } world) main.BuildTileManager(world);
        Switch<TileInitializationSystemGroup>(true);
        Debug.Log($"[MainManager] {reason}已重配世界栅格 height×width = {size.Height}×{size.Width}");
        return true;
    }

    void BuildTileManager(World world) => (TileManager = new()).Init(worldSize.Height, worldSize.Width, world);

    static bool Refuse(string why)
    {
        Log.Error($"[MainManager] ReconfigureWorldTileGrid：{why}");
        return false;
    }
}
