namespace Thornveil;

// The doors to the panels of tiles that hold items: one place where a room can give each to one player at a time.

public static partial class ChestContainerSync
{
    public static void TryOpenPanel(short tileI, short tileJ) => Facade.Instance.ViewCore.ShowView("PanelChest", tileI, tileJ);
}

public static partial class FurnaceContainerSync
{
    public static void TryOpenPanel(short tileI, short tileJ) => Facade.Instance.ViewCore.ShowView("PanelFurnace", tileI, tileJ);
}

public static partial class EnchantmentContainerSync
{
    public static void TryOpenPanel(short tileI, short tileJ) => Facade.Instance.ViewCore.ShowView("PanelEnchantment", tileI, tileJ);
}
