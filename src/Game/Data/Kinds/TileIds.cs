namespace Thornveil;

/// <summary>The few tiles that rules single out by id: type × 10000 + state.</summary>
public static class TileIds
{
    const int PerType = ConfigManager.IdsPerType;

    public const int Obsidian = TileTypeConst.NormalBlock * PerType + TileStateConst.OBSIDIAN_BLOCK;
    public const int Sand = TileTypeConst.DropBlock * PerType + TileStateConst.SAND_BLOCK;
    public const int Vine = TileTypeConst.SmallDecoration * PerType + TileStateConst.Vine;
    public const int Waterweed = TileTypeConst.SmallDecoration * PerType + TileStateConst.Waterweed;
    public const int TombStone = TileTypeConst.TombStone * PerType;
}
