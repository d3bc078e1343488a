using Thornveil.Network;
using static Thornveil.InventoryReceive;

namespace ThornveilPlayerSystem;

// Buckets and bottles. A full bucket is spent with what it pours.
public sealed partial class ItemHandleSystem
{
    public static void PourOrScoop(ItemModel container, Cell cell)
    {
        if (!Vessels.IsFull(container.ItemId)) Scoop(container, cell);
        else if (!NetGameManager.HasAuthority && TileManager.Instance.CanPlaceLiquid(cell.I, cell.J)) HandToHost(container, cell);
        else if (Vessels.TryPour(cell, container.ItemId)) UseUp(container);
    }

    static void Scoop(ItemModel container, Cell cell)
    {
        int filledId = Vessels.PeekFilledContainerItemId(cell, container.ItemId);
        if (filledId == 0) return;
        if (!CanReceiveAfterConsume([new(container.ItemId, 1)], [new(filledId, 1)]))
        {
            NotifyFull();
            return;
        }
        if (!NetGameManager.HasAuthority)
        {
            HandToHost(container, cell);
            return;
        }

        // The empty one goes first: in a full bag the full one needs its slot.
        TileManager.Instance.RemoveLiquid(cell.I, cell.J);
        UseUp(container);
        Bag.PickItem(filledId, 1);
    }

    /// <summary>The host pours or fills it, or gives it back as it was.</summary>
    static void HandToHost(ItemModel container, Cell cell)
    {
        NetGameManager.Instance?.Report(new TileReport.Placed((short)cell.I, (short)cell.J, container.ItemId));
        UseUp(container);
    }
}
