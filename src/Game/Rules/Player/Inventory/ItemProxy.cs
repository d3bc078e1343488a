namespace Thornveil;

/// <summary>
/// The local player's bag. Every slot always holds a model, an empty one if nothing else; a slot number out of range is
/// ignored. This file: the slots.
/// </summary>
public sealed partial class ItemProxy : ProxyBase
{
    public const int CAPACITY = 35;

    /// <summary>The slot holds another model; with the new item id.</summary>
    public const int CODE_SET_ITEM = 1;

    /// <summary>The slot was emptied; with the id that it held.</summary>
    public const int CODE_REMOVE_ITEM = 2;

    public const int CODE_CLEAR_ITEM_LIST = 3;

    /// <summary>The slot's model has changed in place, or has just been picked up.</summary>
    public const int CODE_ITEM_CHANGE = 4;

    readonly ItemModel[] itemList = [.. Enumerable.Range(0, CAPACITY).Select(_ => CreateEmptyItem())];

    /// <summary>With a code, the slot and an item id.</summary>
    public event Action<int, int, int>? onItemChanged;

    public static ItemProxy Instance => GetProxy<ItemProxy>();

    /// <summary>Null before the start, during a reset and after the end.</summary>
    public static ItemProxy? IfPresent => HasFacade && facade.HasProxies ? Instance : null;

    public IReadOnlyList<ItemModel> Items => itemList;

    public static bool CheckIndexLegal(int index) => index is >= 0 and < CAPACITY;

    public ItemModel? GetItem(int index) => CheckIndexLegal(index) ? itemList[index] : null;

    public int GetItemCount(int itemId) => itemList.Where(item => item.ItemId == itemId).Sum(item => item.ItemCount);

    /// <summary>The first slot whose model passes the test, or -1.</summary>
    public int FindSlot(Predicate<ItemModel> test) => Array.FindIndex(itemList, test);

    /// <summary>What was there is gone, and the slot is no longer selected.</summary>
    public void SetItem(int index, ItemModel model)
    {
        if (!CheckIndexLegal(index)) return;
        RemoveItem(index);
        SetItemWithOutCheck(index, model);
    }

    /// <summary>Only stores it: the old model is not disposed and the selections stay.</summary>
    public void SetItemWithOutCheck(int index, ItemModel model)
    {
        itemList[index] = model;
        onItemChanged?.Invoke(CODE_SET_ITEM, index, model.ItemId);
    }

    public void RemoveItem(int index)
    {
        if (GetItem(index) is not { } removed) return;
        removed.Dispose();
        itemList[index] = CreateEmptyItem();
        onItemChanged?.Invoke(CODE_REMOVE_ITEM, index, removed.ItemId);
        onItemChanged?.Invoke(CODE_SET_ITEM, index, 0);
        Deselect(index);
    }

    public void ClearItemList()
    {
        for (int index = 0; index < CAPACITY; index++)
        {
            itemList[index].Dispose();
            itemList[index] = CreateEmptyItem();
        }
        onItemChanged?.Invoke(CODE_CLEAR_ITEM_LIST, 0, 0);
    }

    public void NotifyItemChanged(int index)
    {
        if (GetItem(index) is { } item) onItemChanged?.Invoke(CODE_ITEM_CHANGE, index, item.ItemId);
    }

    public void UseItem(int index, int count)
    {
        if (GetItem(index) is not { } item) return;
        item.ItemCount -= count;
        NotifyItemChanged(index);
        if (item.ItemCount < 1) RemoveItem(index);
    }

    /// <summary>Takes from the first slot on. When the bag holds too few they are gone all the same, so count first.</summary>
    public bool CostItem(int itemId, int count)
    {
        if (itemId == 0 || count <= 0) return false;
        for (int index = 0; index < CAPACITY && count > 0; index++)
        {
            if (itemList[index].ItemId != itemId) continue;
            int taken = Math.Min(count, itemList[index].ItemCount);
            UseItem(index, taken);
            count -= taken;
        }
        return count == 0;
    }

    /// <summary>Takes all of them from this slot, or nothing.</summary>
    public bool CostItem(int index, int itemId, int count)
    {
        if (GetItem(index) is not { } item || item.ItemId != itemId || item.ItemCount < count) return false;
        item.ItemCount -= count;
        if (item.ItemCount < 1) RemoveItem(index);
        else NotifyItemChanged(index);
        return true;
    }

    public void ThrowItem(int index)
    {
        if (GetItem(index) is not { } item) return;
        UnitManager.Instance.LocalPlayerThrowItem(item);
        RemoveItem(index);
    }

    /// <summary>Puts the replacement where this very model is.</summary>
    public bool TryReplaceInventoryItem(ItemModel source, ItemModel replacement)
    {
        int index = Array.IndexOf(itemList, source);
        if (index < 0 || replacement.IsEmpty) return false;
        SetItem(index, replacement);
        return true;
    }

    public bool TryPlaceItemInEmptySlot(ItemModel model)
    {
        int index = FindSlot(item => item.IsEmpty);
        if (index < 0 || model.IsEmpty) return false;
        SetItem(index, model);
        NotifyItemChanged(index);
        QuestTaskProxy.Report(TaskType.GetItem, model.ItemId, model.ItemCount);
        return true;
    }

    /// <summary>Gives level and charges of this magic to a used-up item of its kind, preferably to the one in his hand.</summary>
    public bool TryRefill(ItemMagicModel magic)
    {
        bool IsUsedUp(ItemModel? item) => item is ItemMagicModel { ItemCount: 0 } used && used.Kind == magic.Kind;
        int index = IsUsedUp(ItemSelectItem) ? ItemSelectItemIndex : FindSlot(IsUsedUp);
        if (index == NoSlot) return false;
        (itemList[index].ItemId, itemList[index].ItemCount) = (magic.ItemId, magic.ItemCount);
        NotifyItemChanged(index);
        return true;
    }

    /// <summary>Gives the bag a copy of its own wherever it shares a model with the list of learned magics.</summary>
    public void NormalizeInventoryMagicInstances()
    {
        for (int index = 0; index < CAPACITY; index++)
            if (MagicProxy.Instance.itemMagicModelList.Contains(itemList[index])) itemList[index] = itemList[index].GetCopy();
    }

    public override void Dispose()
    {
        if (disposed) return;
        base.Dispose();
        ClearItemList();
    }

    protected override void OnCreate() => cache = true;
}
