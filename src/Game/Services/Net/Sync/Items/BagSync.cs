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
                if (Sanitizer.IsPile(itemId, count)) Bag.PickItem(itemId, count);
                Debug.Log($"[NetSync] H2P_PickItem itemId={itemId} count={count}");
            }
        });
        FromHost<H2P_BackpackSync>(told =>
        {
            foreach (var (slot, itemId, count) in told.Rows.Where(row => row.Slot < ItemProxy.CAPACITY))
                Bag.SetItemWithOutCheck(slot, Sanitizer.IsStack(itemId, count) ? ItemProxy.CreateItem(itemId, count) : new(0, 0));
            Debug.Log($"[NetSync] H2P_BackpackSync 已应用 {told.Rows.Count} 格");
        });
        FromGuest<C2H_BackpackChanged>((guest, told) =>
        {
            if (told.Slot < guest.Backpack.Length) guest.Backpack[told.Slot] = new(told.ItemId, told.Count);
        });
    }
}
