using Engine.Storage;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>The size of a grid, its limits, and how the game's grid is given another.</summary>
public readonly record struct WorldSize(short Height, short Width)
{
    public const short MinWorldGridAxis = 32, MaxWorldGridAxis = 8192;

    /// <summary>The preference with which the owner of a large machine allows larger worlds.</summary>
    public const string MaxWorldCellsKey = "MaxWorldCells";

    const int DefaultMaxWorldCells = 8_000_000;

    public static readonly WorldSize Standard = new(512, 2560);

    public int Cells => Height * Width;

    /// <summary>
    /// The size that a request comes to, with each side brought into range. False, with the reason in words for the
    /// player, when it has too many cells: the longest sides together would take gigabytes, and a host may ask for them.
    /// </summary>
    public static bool TryLimitWorldSize(int worldHeight, int worldWidth, out WorldSize size, out string refusal)
    {
        size = new(Clamp(worldHeight), Clamp(worldWidth));
        int maxCells = Preferences.GetInt(MaxWorldCellsKey, DefaultMaxWorldCells);
        refusal = size.Cells <= maxCells ? "" : $"世界太大：{size.Height}×{size.Width} 超过了 {maxCells} 格的上限";
        return refusal == "";

        static short Clamp(int side) => (short)Math.Clamp(side, MinWorldGridAxis, MaxWorldGridAxis);
    }

    public static bool ReconfigureWorldTileGridForMultiplayer(int worldHeight, int worldWidth) =>
        ReconfigureWorldTileGrid(worldHeight, worldWidth, "联机进图");

    /// <summary>True when the grid was rebuilt; false when it has that size already or the size is refused.</summary>
    public static bool ReconfigureWorldTileGrid(int worldHeight, int worldWidth, string reason = "动态世界")
    {
        if (TileManager.OfGame is not { EcsWorld: { } world } tiles) return Refuse("Instance 为空");
        if (!TryLimitWorldSize(worldHeight, worldWidth, out var size, out string refusal)) return Refuse(refusal);
        if (size == new WorldSize(tiles.Height, tiles.Width)) return false;

        tiles.Dispose();
        TileManager.OfGame = new();
        TileManager.OfGame.Init(size.Height, size.Width, world);
        world.FindSystem<TileInitializationSystemGroup>()?.Enabled = true;
        Debug.Log($"[MainManager] {reason}已重配世界栅格 height×width = {size.Height}×{size.Width}");
        return true;
    }

    static bool Refuse(string why)
    {
        Debug.LogError($"[MainManager] ReconfigureWorldTileGrid：{why}");
        return false;
    }
}
