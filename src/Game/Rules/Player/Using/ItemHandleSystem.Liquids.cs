using static Thornveil.InventoryReceive;
using static Thornveil.ItemIDConst;

namespace ThornveilPlayerSystem;

// Buckets and bottles. A full bucket is spent with what it pours.
public sealed partial class ItemHandleSystem
{
    static void PourOrScoop(ItemModel container, Cell cell)
    {
        if (container.ItemId is not (ITEM_ID_WATER_BUCKET or ITEM_ID_LAVA_BUCKET))
        {
            Scoop(container, cell);
            return;
        }
        int liquid = container.ItemId == ITEM_ID_LAVA_BUCKET ? LiquidTypeConst.Lava : LiquidTypeConst.Water;
        if (TileManager.Instance.PlaceLiquid(cell.I, cell.J, liquid, byte.MaxValue)) UseUp(container);
    }

    static void Scoop(ItemModel container, Cell cell)
    {
        int filledId = PeekFilledContainerItemId(cell, container.ItemId);
        if (filledId == 0) return;
        if (!CanReceiveAfterConsume([new(container.ItemId, 1)], [new(filledId, 1)]))
        {
            NotifyFull();
            return;
        }

        // The empty one goes first: in a full bag its slot is the room for the full one.
        TileManager.Instance.RemoveLiquid(cell.I, cell.J);
        UseUp(container);
        Bag.PickItem(filledId, 1);
    }

    static int PeekFilledContainerItemId(Cell cell, int emptyId) =>
        (TileManager.Instance.PeekLiquid(cell.I, cell.J), emptyId) switch
        {
            (LiquidKind.Water, ITEM_ID_BUCKET) => ITEM_ID_WATER_BUCKET,
            (LiquidKind.Lava, ITEM_ID_BUCKET) => ITEM_ID_LAVA_BUCKET,
            (LiquidKind.Water, _) => ITEM_ID_Water_Bottle,
            (LiquidKind.Lava, _) => ITEM_ID_Lava_Bottle,
            _ => 0,
        };
}
