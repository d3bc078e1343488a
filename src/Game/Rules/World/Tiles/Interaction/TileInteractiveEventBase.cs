using static Thornveil.TileStateConst;

namespace Thornveil;

/// <summary>What a tile does when the player uses it. One is made for each call; this plain one does nothing.</summary>
public class TileInteractiveEventBase(Cell root)
{
    protected static TipsManager Tips => TipsManager.GetInstance();

    protected Cell Root => root;

    /// <summary>Null, with an error in the log, for a large decoration that nobody has given a use.</summary>
    public static TileInteractiveEventBase? CreateTileInteractiveEventBase(Cell root) => (root.Type, root.State) switch
    {
        (TileTypeConst.Tree, _) => new TileTreeInteractiveEvent(root),
        (TileTypeConst.Sign, _) => new TileSignInteractiveEvent(root),
        (TileTypeConst.Chest, _) => new TileChestInteractiveEvent(root),
        (TileTypeConst.CraftingTable, _) => new TileCraftingTableInteractiveEvent(root),
        (TileTypeConst.Furnace, _) => new TileFurnaceInteractiveEvent(root),
        (TileTypeConst.AlchemyTable, _) => new TileAlchemyTableInteractiveEvent(root),
        (TileTypeConst.EnchantmentTable, _) => new TileEnchantmentTableInteractiveEvent(root),
        (TileTypeConst.Bed, _) => new TileBedInteractiveEvent(root),
        (TileTypeConst.Light, _) or (TileTypeConst.LargeDecoration, Fireplace) => new TileLightInteractiveEvent(root),
        (TileTypeConst.Door, _) => new TileDoorInteractiveEvent(root),
        (TileTypeConst.SingleContainer, _) => new TileSingleContainerInteractiveEvent(root),
        (TileTypeConst.Rune, _) => new TileActivateInteractiveEvent(root),
        (TileTypeConst.FortressChamberGate, _) => new TileFortressDoorInteractiveEvent(root),
        (TileTypeConst.SmallDecoration, Calendar) => new TileCalendarInteractiveEvent(root),
        (TileTypeConst.LargeDecoration, Stable) => new TileStableInteractiveEvent(root),
        (TileTypeConst.LargeDecoration, Stone_of_Recall) => new TileStoneOfRecallInteractiveEvent(root),
        _ when TileChairInteractiveEvent.SeatOn(root) is { } seat => new TileChairInteractiveEvent(root, seat),
        (TileTypeConst.LargeDecoration, _) => WithoutUse(root),
        _ => new TileInteractiveEventBase(root),
    };

    /// <summary>The player presses the button.</summary>
    public virtual void InteractiveEvent() { }

    /// <summary>A use that lasts begins, as when a panel opens.</summary>
    public virtual void InteractiveStart() { }

    public virtual void InteractiveEnd() { }

    /// <summary>The player turns the tile round.</summary>
    public virtual void ShapeEvent() { }

    /// <summary>Once for each use: with its start where a panel opens, elsewhere as soon as it has worked.</summary>
    public void PlayUseSound() => TileManager.Instance.On3DSoundPlay(Root.Data.InteractiveAudio, Root.Corner);

    static TileInteractiveEventBase? WithoutUse(Cell root)
    {
        Debug.LogError($"未实现：tileType = {root.Type}tileState = {root.State}");
        return null;
    }
}
