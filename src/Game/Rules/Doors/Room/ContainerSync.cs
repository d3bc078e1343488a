using Thornveil.Network;

namespace Thornveil;

// The doors to the panels of tiles that hold items: one place where a room can give each to one player at a time.

public static class ChestContainerSync
{
    public static void TryOpenPanel(short tileI, short tileJ) => TilePanels.Open("PanelChest", tileI, tileJ);

    public static void PersistChestData(short tileI, short tileJ, TileChestExtraData contents)
    {
        short type = TileExtraDataNetSync.ResolveTileType(tileI, tileJ);
        if (type == TileTypeConst.Empty) type = TileTypeConst.Chest;
        TileExtraDataNetSync.PersistTileExtraData(tileI, tileJ, type, contents.InCode());
    }
}

public static class FurnaceContainerSync
{
    public static void TryOpenPanel(short tileI, short tileJ) => TilePanels.Open("PanelFurnace", tileI, tileJ);
}

public static class EnchantmentContainerSync
{
    public static void TryOpenPanel(short tileI, short tileJ) => TilePanels.Open("PanelEnchantment", tileI, tileJ);
}
