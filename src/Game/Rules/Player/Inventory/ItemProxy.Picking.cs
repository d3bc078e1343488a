namespace Thornveil;

// Taking items in. What does not fit is thrown out again; whoever must not lose any goes through InventoryReceive.
public sealed partial class ItemProxy
{
    /// <summary>
    /// For the list of pick-ups: the item's name and how many were added to the stacks. The count of a scroll or book is that
    /// of its charges, so it is always one.
    /// </summary>
    public event Action<string, int>? ItemPicked;

    /// <summary>For the bubble over the player's head: something was thrown out for want of space.</summary>
    public event Action? Overflowed;

    /// <summary>When the player was last told that the bag is full, in unscaled time.</summary>
    internal double LastFullTipTime { get; set; } = double.NegativeInfinity;

    /// <summary>
    /// What he has brought from a room beyond what his bag can hold. It lies before him when he next enters a world of his own.
    /// </summary>
    public List<ItemUnitComponent> Luggage { get; } = [];

    /// <summary>
    /// On a guest: the piles that he has claimed, by their ids, until the host answers. They take up their space already, or
    /// he would claim more than fits.
    /// </summary>
    public Dictionary<uint, (ItemModel Item, double Until)> Claimed { get; } = [];

    public bool CanPickItem(int itemId, int itemCount) => InventoryReceive.CanReceive(itemId, itemCount);

    public void PickItem(int itemId, int itemCount) => PickItem(CreateItem(itemId, itemCount));

    /// <summary>The bag takes copies; the count of a stack that is handed in drops by what was taken.</summary>
    public void PickItem(ItemModel pickItem) => PickItemInternal(pickItem, reportObtained: true);

    /// <summary>Puts this many of it into the slot that the player has chosen, which is empty or holds a stack of it.</summary>
    public void PickItemInto(int slot, ItemModel pick, int count)
    {
        if (pick.IsEmpty) return;
        Store(pick, slot, count);
        QuestTaskProxy.Report(TaskType.GetItem, pick.ItemId, count);
    }

    /// <summary>The host has refused a placement: the item comes back, without counting for a quest.</summary>
    public void RestoreRejectedPlacementItem(int itemId, int itemCount)
    {
        if (itemId > 0 && itemCount > 0) PickItemInternal(CreateItem(itemId, itemCount), reportObtained: false);
    }

    public void PickItemInternal(ItemModel pick, bool reportObtained)
    {
        if (pick.IsEmpty) return;
        var itemId = pick.ItemId;
        var name = pick.GetDisplayName();
        var isWhole = BagPlan.TakesSlotOfItsOwn(pick);
        var plan = new BagPlan(this);
        bool fits = plan.Add(pick);
        foreach (var (slot, count) in plan.Shares) Store(pick, slot, count);

        int taken = plan.Shares.Sum(share => share.Count);
        if (!isWhole) pick.ItemCount -= taken;
        if (reportObtained && taken > 0) QuestTaskProxy.Report(TaskType.GetItem, itemId, taken);
        if (!isWhole && taken > 0) ItemPicked?.Invoke(name, pick is ItemBoundMagicModel ? 1 : taken);
        if (fits) return;

        Overflowed?.Invoke();
        UnitManager.Instance.LocalPlayerThrowItem(pick);
    }

    void Store(ItemModel pick, int slot, int count)
    {
        if (itemList[slot].IsEmpty)
        {
            var copy = pick.GetCopy();
            copy.ItemCount = count;
            if (copy is ItemMagicModel magic) LearnIfNew(magic);
            SetItem(slot, copy);
        }
        else itemList[slot].ItemCount += count;
        NotifyItemChanged(slot);
    }

    /// <summary>The first magic of its kind is learned, and comes fully charged.</summary>
    static void LearnIfNew(ItemMagicModel magic)
    {
        if (MagicProxy.Instance.GetItemMagicModelByKind(magic.Kind) is not null) return;
        if (magic.ItemCount > 0) magic.ItemCount = Math.Max(magic.ItemCount, magic.ItemData.StackMax);
        MagicProxy.Instance.AddItemMagicModel((ItemMagicModel)magic.GetCopy());
    }
}
