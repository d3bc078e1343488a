namespace Thornveil.Network;

/// <summary>A bag stays with its owner, but the host can put things into it.</summary>
public sealed class BagSync : RoomSubject
{
    static ItemProxy Bag => ItemProxy.Instance;

    /// <summary>On the host: what has left a guest's bag and is refused here is his again.</summary>
    public void GiveBack(Guest guest, IEnumerable<StackRow> refused)
    {
        StackRow[] rows = [.. refused];
        if (rows.Length > 0) Room.SendTo(guest, new H2P_PickItem(rows));
    }

    protected internal override void Begin()
    {
        FromHost<H2P_PickItem>(given =>
        {
            foreach (var (itemId, count) in given.Rows)
            {
                if (Hearsay.IsPile(itemId, count)) Bag.PickItem(itemId, count);
                Debug.Log($"[NetSync] H2P_PickItem itemId={itemId} count={count}");
            }
        });
        FromHost<H2P_BackpackSync>(told =>
        {
            foreach (var (slot, itemId, count) in told.Rows.Where(row => row.Slot < ItemProxy.CAPACITY))
                Bag.SetItemWithOutCheck(slot, Hearsay.IsStack(itemId, count) ? ItemProxy.CreateItem(itemId, count) : new(0, 0));
            Debug.Log($"[NetSync] H2P_BackpackSync 已应用 {told.Rows.Count} 格");
        });
        FromGuest<C2H_BackpackChanged>((guest, told) =>
        {
            if (told.Slot < guest.Backpack.Length) guest.Backpack[told.Slot] = new(told.ItemId, told.Count);
        });
    }

    /// <summary>
    /// On a guest, before his last save: what he threw, or lost by dying, is still his if the host has never said that he
    /// has it.
    /// </summary>
    protected internal override void OnEnd()
    {
        if (IsHost) return;
        foreach (byte[] dealing in Room.Subject<Dealings>().WithHost.Unconfirmed)
            foreach (var pile in LaidDownBy(dealing)) InventoryReceive.TryReceive(ItemProxy.CreateItem(pile), showTip: false);
    }

    static IEnumerable<ItemUnitComponent> LaidDownBy(byte[] dealing)
    {
        var codec = new MessageCodec();
        if (codec.TryRead(dealing, out C2H_PlayerDeath death))
            return death.DropItems.Select(stack => new ItemUnitComponent(stack.ItemId, stack.Count));
        bool isPile = codec.TryRead(dealing, out C2H_EntitySpawn order) && order.UnitType == UnitType.ITEM;
        return isPile && Hearsay.TryReadPile(order.Info, out var pile) ? [pile] : [];
    }
}
