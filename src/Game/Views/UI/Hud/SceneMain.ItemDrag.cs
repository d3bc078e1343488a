using Engine.Interface;

namespace Thornveil;

// Carrying an item out of its slot: onto another slot the two change places, out of the drawer it is thrown into the world.
public sealed partial class SceneMain
{
    /// <summary>Half the gap between two slots, so that nothing falls between them.</summary>
    const float SlotMargin = 3;

    /// <summary>The ghost under the pointer.</summary>
    NormalUIItem inventorySelectUIItem = null!;
    InventoryUIItem? draggedSlot;

    public bool TryGetInventorySlotIndexAtScreen(Vector2 screenPos, out int index)
    {
        index = Array.FindIndex(uiItemList, slot =>
            slot.ItemGameObject.Rect() is var rect && rect.Rect.Grow(SlotMargin).Contains(rect.ScreenToLocal(screenPos)!.Value));
        return index >= 0;
    }

    public void CancelActiveInventoryDragWithoutThrow()
    {
        draggedSlot?.ShowItem = true;
        draggedSlot = null;
        HideItemDragGhost();
    }

    /// <summary>For a panel that lets its own items be carried, too.</summary>
    public void ShowItemDragGhost(ItemModel item, Vector2 screenPos)
    {
        inventorySelectUIItem.Item = item;
        inventorySelectUIItem.ItemGameObject.Active = true;
        MoveItemDragGhost(screenPos);
    }

    public void MoveItemDragGhost(Vector2 screenPos) =>
        inventorySelectUIItem.ItemGameObject.Rect().AnchoredPosition = skin.Rect().ScreenToLocal(screenPos)!.Value;

    public void HideItemDragGhost()
    {
        inventorySelectUIItem.Item = null;
        inventorySelectUIItem.ItemGameObject.Active = false;
    }

    void InitItemDrag()
    {
        inventorySelectUIItem = Own(new NormalUIItem(Find("Select")));
        AddObserver(InventoryUIItem.EVT_OnBeginDrag, OnBeginDragInventoryItem);
        AddObserver(InventoryUIItem.EVT_OnDrag, OnDragInventoryItem);
        AddObserver(InventoryUIItem.EVT_OnEndDrag, OnEndDragInventoryItem);
    }

    void OnBeginDragInventoryItem(object?[] slotAndPlace)
    {
        var slot = uiItemList[(int)slotAndPlace[0]!];
        if (draggedSlot is not null || !InventoryIsOpen || slot.Item is not { IsEmpty: false } item) return;
        HideInventoryItemInfo();
        draggedSlot = slot;
        slot.ShowItem = false;
        ShowItemDragGhost(item, (Vector2)slotAndPlace[1]!);
    }

    void OnDragInventoryItem(object?[] slotAndPlace)
    {
        if (slotAndPlace is [int index, Vector2 place] && index == draggedSlot?.Index) MoveItemDragGhost(place);
    }

    void OnEndDragInventoryItem(object?[] slotAndPlace)
    {
        if (slotAndPlace is not [int index, Vector2 place] || index != draggedSlot?.Index) return;

        // What was carried may have been used up meanwhile, and something else picked up into its slot.
        bool isStillThere = inventorySelectUIItem.Item == draggedSlot.Item;
        CancelActiveInventoryDragWithoutThrow();
        if (!isStillThere) return;

        if (TryGetInventorySlotIndexAtScreen(place, out int target)) itemProxy.ChangItemPos(index, target);
        else if (TryHandleInventoryItemDrop is { } borrower) borrower(index, place);
        else if (!Find($"{Inventory}/bg").Rect().ContainsScreenPoint(place)) itemProxy.ThrowItem(index);
    }
}
