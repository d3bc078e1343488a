using static Thornveil.ItemIDConst;

namespace Thornveil;

// Tiles, walls, liquids and items share one space of ids; an item that places a tile or wall has the id of what it places.
public sealed partial class ConfigManager
{
    internal const int IdsPerType = 10000;

    const int WoodenFenceItem = TileTypeConst.SmallDecoration * IdsPerType + TileStateConst.Wooden_Fence;
    const int IronFenceItem = TileTypeConst.SmallDecoration * IdsPerType + TileStateConst.Iron_Fence;

    public static int GetTileIdByTypeAndState(int type, int state) => (short)type * IdsPerType + (byte)state;

    public static short GetTileTypeById(int tileId) => (short)(tileId / IdsPerType);

    public static byte GetTileStateById(int tileId) => (byte)(tileId % IdsPerType);

    public static int GetWallIdByTypeAndState(int type, int state) => WALL_ID_FIRST + GetTileIdByTypeAndState(type, state);

    public static short GetWallTypeById(int wallId) => GetTileTypeById(NormalizePlaceItemId(wallId) - WALL_ID_FIRST);

    public static byte GetWallStateById(int wallId) => GetTileStateById(NormalizePlaceItemId(wallId) - WALL_ID_FIRST);

    public static int GetLiquidIdByType(int type) => LIQUID_ID_FIRST + (short)type;

    public static short GetLiquidTypeById(int liquidId) => (short)(liquidId - LIQUID_ID_FIRST);

    /// <summary>The two fences have ids among the tiles but are placed as walls; this gives the ids of those walls.</summary>
    public static int NormalizePlaceItemId(int itemId) => itemId switch
    {
        WoodenFenceItem => WALL_ID_FIRST + WallTypeConst.WoodenFence * IdsPerType,
        IronFenceItem => WALL_ID_FIRST + WallTypeConst.IronFence * IdsPerType,
        _ => itemId,
    };

    public static bool IsTile(int itemId) => NormalizePlaceItemId(itemId) is >= TILE_ID_FIRST and <= TILE_ID_LAST;

    public static bool IsWall(int itemId) => NormalizePlaceItemId(itemId) is >= WALL_ID_FIRST and <= WALL_ID_LAST;

    public static bool IsPlaceItem(int itemId) => IsTile(itemId) || IsWall(itemId);
}
