using ThornveilPlayerSystem;

namespace Thornveil;

// The two selected slots, one for the item stick and one for the tile stick. A selection follows its item.
public sealed partial class ItemProxy
{
    public const int NoSlot = -1;

    /// <summary>Categories of a lower index go to the item stick, those of a higher one to none.</summary>
    const int TileStickIndex = 3;

    int itemSelectItemIndex = NoSlot, tileSelectItemIndex = NoSlot;

    /// <summary>With the old and the new slot.</summary>
    public event Action<int, int>? onItemSelectItemChanged, onTileSelectItemChanged;

    public int ItemSelectItemIndex
    {
        get => itemSelectItemIndex;
        set
        {
            if (value != itemSelectItemIndex) Select(ref itemSelectItemIndex, value, onItemSelectItemChanged);
        }
    }

    public int TileSelectItemIndex
    {
        get => tileSelectItemIndex;
        set
        {
            if (value != tileSelectItemIndex) Select(ref tileSelectItemIndex, value, onTileSelectItemChanged);
        }
    }

    public ItemModel? ItemSelectItem => GetItem(itemSelectItemIndex);
    public ItemModel? TileSelectItem => GetItem(tileSelectItemIndex);

    public static bool IsSaddle(int itemId) =>
        itemId is ItemIDConst.ITEM_ID_DARK_ALPACA_SADDLE or ItemIDConst.ITEM_ID_LEATHER_SADDLE;

    /// <summary>Gear that the player himself puts on.</summary>
    public static bool IsDirectEquipItem(ItemModel? model) => model is { ItemData.IsEquipment: true } && !IsSaddle(model.ItemId);

    public void DeselectItemItem() => Select(ref itemSelectItemIndex, NoSlot, onItemSelectItemChanged);

    public void DeselectTileItem() => Select(ref tileSelectItemIndex, NoSlot, onTileSelectItemChanged);

    /// <summary>The item's category decides which of the two selections it becomes.</summary>
    public void SelectInventoryItem(int index)
    {
        if (GetItem(index) is not { } item) return;
        int stick = item.TagData.JoyStickIndex;
        if (stick < TileStickIndex || IsSaddle(item.ItemId)) ItemSelectItemIndex = index;
        else if (stick == TileStickIndex) TileSelectItemIndex = index;
    }

    /// <summary>Moves the item selection to the next slot in that direction with something of use, round the whole bag.</summary>
    public void SelectNeighbour(int direction)
    {
        int from = itemSelectItemIndex == NoSlot && direction < 0 ? 0 : itemSelectItemIndex;
        ItemSelectItemIndex = Enumerable.Range(1, CAPACITY)
            .Select(step => (from + step * direction + CAPACITY) % CAPACITY)
            .FirstOrDefault(slot => IsOfUse(itemList[slot]), NoSlot);
    }

    /// <summary>Selects the item; gear is put on at once, and then it returns true.</summary>
    public bool ActivateInventoryItem(int index)
    {
        if (GetItem(index) is not { IsEmpty: false } item) return false;
        SelectInventoryItem(index);
        if (!IsDirectEquipItem(item)) return false;
        Use(item);
        return true;
    }

    /// <summary>Selects the item and uses it.</summary>
    public void ClickInventoryItem(int index)
    {
        if (GetItem(index) is { IsEmpty: false } item && !ActivateInventoryItem(index)) Use(item);
    }

    public void ChangItemPos(int indexA, int indexB)
    {
        if (indexA == indexB || GetItem(indexA) is not { } a || GetItem(indexB) is not { } b) return;
        var swapped = itemList.ToArray();
        (swapped[indexA], swapped[indexB]) = (b, a);
        Rearrange(swapped, [indexA, indexB]);
    }

    /// <summary>By ascending item id, the empty slots last; equal items keep their order.</summary>
    public void SortItemList()
    {
        var sorted = itemList.OrderBy(item => item.IsEmpty).ThenBy(item => item.ItemId);
        Rearrange([.. sorted], [.. Enumerable.Range(0, CAPACITY)]);
    }

    /// <summary>All models are in their new places before anybody hears of it.</summary>
    void Rearrange(ItemModel[] order, int[] touched)
    {
        var item = ItemSelectItem;
        var tile = TileSelectItem;
        order.CopyTo(itemList, 0);
        foreach (int index in touched) onItemChanged?.Invoke(CODE_SET_ITEM, index, itemList[index].ItemId);

        foreach (int index in touched) Deselect(index);
        ItemSelectItemIndex = FindSlot(model => model == item);
        TileSelectItemIndex = FindSlot(model => model == tile);
    }

    void Deselect(int index)
    {
        if (index == itemSelectItemIndex) DeselectItemItem();
        if (index == tileSelectItemIndex) DeselectTileItem();
    }

    /// <summary>Nothing would come of an ingot in his hand.</summary>
    static bool IsOfUse(ItemModel item) => !item.IsEmpty
        && (item.TagData.JoyStickIndex <= TileStickIndex || item.ItemData.IsEquipment || item is ItemBoundMagicModel);

    static void Select(ref int selection, int index, Action<int, int>? changed)
    {
        int old = selection;
        selection = index;
        changed?.Invoke(old, index);
    }

    static void Use(ItemModel item) => World.Default?.GetSystem<ItemHandleSystem>().UseItem(item);
}
