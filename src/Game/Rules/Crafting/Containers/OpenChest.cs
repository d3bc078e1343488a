using Thornveil.Network;

namespace Thornveil;

/// <summary>The moves between a chest or tombstone and the bag.</summary>
public sealed class OpenChest : OpenContainer
{
    public const int Capacity = 25;
    public const string FullTip = "箱子已满，无法放入更多物品";

    TileChestExtraData contents = new();

    public OpenChest(Cell root) : base(root) => Refresh();

    /// <summary>A tombstone may have more than a chest.</summary>
    public int SlotCount => contents.chestDataList.Count;

    IEnumerable<int> Slots => Enumerable.Range(0, SlotCount);

    /// <summary>A room's message has space for no more stacks than a chest holds.</summary>
    bool TakesAnotherStack => !NetGameManager.IsInOnlineRoom() || Slots.Count(slot => !this[slot].IsEmpty) < Capacity;

    public ItemAmount this[int slot]
    {
        get => contents.chestDataList.ElementAtOrDefault(slot) is { isEmpty: false } held
            ? new(held.itemId, held.itemCount)
            : default;
        private set => contents.SetChestData(slot, value.ItemId, value.Count);
    }

    /// <summary>
    /// Whether a chest can keep it; if not, the player is told why. A slot stores an id and a count, and no more.
    /// </summary>
    public static bool Accepts(ItemModel? item)
    {
        string? refusal = item switch
        {
            ItemBoundMagicModel => "封着魔法的物品不能放入箱子",
            ItemCreatureStatueModel => "雕像不能放入箱子",
            _ => null,
        };
        if (refusal is not null) TipsManager.GetInstance().AddTips(refusal);
        return refusal is null && !item.ToStack().IsEmpty;
    }

    /// <summary>From a slot of the bag onto the stacks of its kind, and then into the empty slots, as far as it fits.</summary>
    public void Put(int bagSlot, int pieces)
    {
        if (!Refresh() || !Accepts(Bag.GetItem(bagSlot))) return;
        var offered = Bag.GetItem(bagSlot).ToStack().Take(pieces);
        var left = AddItem(offered);
        if (!left.IsEmpty) TipsManager.GetInstance().AddTips(FullTip);
        if (left == offered) return;
        Bag.CostItem(bagSlot, offered.ItemId, offered.Count - left.Count);
        Persist(contents);
    }

    public void Take(int slot, int pieces)
    {
        if (!Refresh() || this[slot].Take(pieces) is not { IsEmpty: false } taken) return;
        if (!InventoryReceive.TryReceive(taken.ToModel())) return;
        this[slot] = this[slot].Without(pieces);
        Persist(contents);
    }

    /// <summary>Everything, or nothing if the bag cannot hold it all.</summary>
    public void ChestToPackage()
    {
        if (!Refresh()) return;
        var all = Slots.Select(slot => new InventoryReceive.ItemSpec(this[slot].ItemId, this[slot].Count)).ToList();
        if (!InventoryReceive.TryReceive(all)) return;
        foreach (int slot in Slots) this[slot] = default;
        Persist(contents);
    }

    /// <summary>Tops up the stacks that the chest has; no empty slot is filled.</summary>
    public void PackageToChest()
    {
        if (!Refresh()) return;
        foreach (int slot in Slots)
            for (int bagSlot = 0; bagSlot < ItemProxy.CAPACITY; bagSlot++)
                if (Bag.Items[bagSlot].CanStackInInventory) TryTopUp(slot, bagSlot);
        Persist(contents);
    }

    public void Sort()
    {
        if (!Refresh()) return;
        contents.SortItems();
        Persist(contents);
    }

    public void SwapOrMergeChestSlots(int from, int to)
    {
        if (!Refresh() || from == to || this[from].IsEmpty || !Slots.Contains(to)) return;
        int moved = this[to].SpaceFor(this[from]);
        if (moved > 0)
        {
            this[to] = this[to].Plus(moved);
            this[from] = this[from].Without(moved);
        }
        else (this[from], this[to]) = (this[to], this[from]);
        Persist(contents);
    }

    /// <summary>It joins what lies in that slot of the bag, or changes places with it.</summary>
    public void MoveChestToInventorySlot(int slot, int bagSlot)
    {
        if (!Refresh() || this[slot].IsEmpty || Bag.GetItem(bagSlot) is not { } held) return;
        int moved = held.CanStackInInventory ? held.ToStack().SpaceFor(this[slot]) : 0;
        if (moved > 0)
        {
            Bag.PickItemInto(bagSlot, this[slot].ToModel(), moved);
            this[slot] = this[slot].Without(moved);
        }
        else if (held.IsEmpty || Accepts(held)) Swap(slot, bagSlot);
        else return;
        Persist(contents);
    }

    /// <summary>It joins what lies in that slot of the chest, or changes places with it.</summary>
    public void MoveInventoryToChestSlot(int bagSlot, int slot)
    {
        if (!Refresh() || !Slots.Contains(slot) || !Accepts(Bag.GetItem(bagSlot))) return;
        if (this[slot].IsEmpty && !TakesAnotherStack)
        {
            TipsManager.GetInstance().AddTips(FullTip);
            return;
        }
        if (!TryTopUp(slot, bagSlot)) Swap(slot, bagSlot);
        Persist(contents);
    }

    protected override void Read(byte[] bytes)
    {
        contents = new(bytes);
        contents.Expansion(Capacity);
    }

    /// <summary>Returns what did not fit.</summary>
    ItemAmount AddItem(ItemAmount left)
    {
        foreach (int slot in Slots)
        {
            int moved = this[slot].SpaceFor(left);
            this[slot] = this[slot].Plus(moved);
            left = left.Without(moved);
        }
        foreach (int slot in Slots)
        {
            if (left.IsEmpty || !this[slot].IsEmpty || !TakesAnotherStack) continue;
            this[slot] = left.Take(Math.Max(1, left.Item.StackMax));
            left = left.Without(this[slot].Pieces);
        }
        return left;
    }

    bool TryTopUp(int slot, int bagSlot)
    {
        int moved = this[slot].SpaceFor(Bag.GetItem(bagSlot).ToStack());
        if (moved == 0) return false;
        this[slot] = this[slot].Plus(moved);
        Bag.UseItem(bagSlot, moved);
        return true;
    }

    void Swap(int slot, int bagSlot)
    {
        var fromChest = this[slot];
        this[slot] = Bag.GetItem(bagSlot).ToStack();
        Bag.RemoveItem(bagSlot);
        Bag.PickItemInto(bagSlot, fromChest.ToModel(), fromChest.Count);
    }
}
