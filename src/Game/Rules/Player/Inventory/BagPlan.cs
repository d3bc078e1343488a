namespace Thornveil;

/// <summary>
/// A trial copy of the bag, and the one place that knows where items go: onto their stacks first, then into the empty slots.
/// The real bag follows such a plan, so asking whether something fits and putting it in can never disagree.
/// </summary>
sealed class BagPlan(ItemProxy bag)
{
    /// <summary>How many of the added items go into this slot.</summary>
    public readonly record struct Share(int Slot, int Count);

    /// <param name="Most">How far it can be topped up; 0 for what takes a slot of its own whatever its count.</param>
    record struct Stack(int ItemId, int BoundMagicId, int Most, int Count)
    {
        public static Stack Of(ItemModel item) => item switch
        {
            { IsEmpty: true } => default,
            ItemBoundMagicModel bound =>
                new(item.ItemId, bound.BoundMagicId, Math.Max(1, bound.GetChargeStackMax()), item.ItemCount),
            _ => new(item.ItemId, 0, item.CanStackInInventory ? item.ItemData.StackMax : 0, item.ItemCount),
        };
    }

    readonly Stack[] slots = [.. bag.Items.Select(Stack.Of)];

    /// <summary>Where everything went that was added.</summary>
    public List<Share> Shares { get; } = [];

    public static bool TakesSlotOfItsOwn(ItemModel item) => Stack.Of(item).Most == 0;

    /// <summary>Adds as much as fits; true when that is all of it.</summary>
    public bool Add(ItemModel item)
    {
        var pick = Stack.Of(item);
        if (pick.ItemId == 0) return false;
        if (pick.Most == 0) return AddWhole(pick);

        int left = pick.Count;
        for (int slot = 0; slot < slots.Length && left > 0; slot++)
        {
            bool isOfItsKind = slots[slot] with { Count = pick.Count } == pick;
            if (isOfItsKind && slots[slot].Count < pick.Most) left -= Fill(slot, pick, left);
        }
        for (int slot = 0; slot < slots.Length && left > 0; slot++)
            if (slots[slot].ItemId == 0) left -= Fill(slot, pick, left);
        return left <= 0;
    }

    /// <summary>As <see cref="ItemProxy.CostItem(int, int)"/> does; true when there were enough.</summary>
    public bool Consume(int itemId, int count)
    {
        for (int slot = 0; slot < slots.Length && count > 0; slot++)
        {
            if (slots[slot].ItemId != itemId) continue;
            int taken = Math.Min(count, slots[slot].Count);
            count -= taken;
            slots[slot].Count -= taken;
            if (slots[slot].Count < 1) slots[slot] = default;
        }
        return count == 0;
    }

    bool AddWhole(Stack pick)
    {
        int slot = Array.FindIndex(slots, stack => stack.ItemId == 0);
        if (slot < 0) return false;
        slots[slot] = pick;
        Shares.Add(new(slot, pick.Count));
        return true;
    }

    int Fill(int slot, Stack pick, int most)
    {
        int added = Math.Min(most, pick.Most - slots[slot].Count);
        slots[slot] = pick with { Count = slots[slot].Count + added };
        Shares.Add(new(slot, added));
        return added;
    }
}
