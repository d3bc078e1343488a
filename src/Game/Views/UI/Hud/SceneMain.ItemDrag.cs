using Engine.Animation;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

// Carrying an item out of its slot: onto another slot the two change places, onto his hands or his portrait he takes it,
// anywhere else out of the drawer it is thrown into the world.
public sealed partial class SceneMain
{
    /// <summary>Half the gap between two slots, so that nothing falls between them.</summary>
    const float SlotMargin = 3;

    const float GhostFlightSeconds = 0.5f;

    /// <summary>What shows the things that he holds and wears. For fingers the three sticks are his hands.</summary>
    static readonly string[] HandsAndGear =
        ["hands", "bottomRight/JoyStickAttack", "bottomRight/JoyStickItem", "bottomRight/JoyStickTile", Character];

    /// <summary>The ghost under the pointer.</summary>
    NormalUIItem inventorySelectUIItem = null!;
    InventoryUIItem? draggedSlot;

    SceneObject Ghost => inventorySelectUIItem.ItemGameObject;

    public bool TryGetInventorySlotIndexAtScreen(Vector2 screenPos, out int index)
    {
        index = Array.FindIndex(uiItemList, slot =>
        {
            var box = slot.ItemGameObject.Box();
            return box.Rect.Grow(SlotMargin).Contains(box.ScreenToLocal(screenPos)!.Value);
        });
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
        Tweens.Kill(Ghost);
        inventorySelectUIItem.Item = item;
        Ghost.Active = true;
        Ghost.Get<OpacityGroup>()!.Alpha = 1;
        MoveItemDragGhost(screenPos);
    }

    public void MoveItemDragGhost(Vector2 screenPos) => Ghost.Box().AnchoredPosition = skin.Box().ScreenToLocal(screenPos)!.Value;

    public void HideItemDragGhost()
    {
        Tweens.Kill(Ghost);
        inventorySelectUIItem.Item = null;
        Ghost.Active = false;
    }

    void InitItemDrag()
    {
        inventorySelectUIItem = Own(new NormalUIItem(Find("Select")));
        AddObserver(InventoryUIItem.EVT_OnBeginDrag, OnBeginDragInventoryItem);
        AddObserver(InventoryUIItem.EVT_OnDrag, OnDragInventoryItem);
        AddObserver(InventoryUIItem.EVT_OnEndDrag, OnEndDragInventoryItem);
        AddObserver(InventoryUIItem.EVT_OnCancelDrag, OnCancelDragInventoryItem);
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

        if (TryGetInventorySlotIndexAtScreen(place, out int target)) DropOnSlot(index, target, place);
        else if (TryHandleInventoryItemDrop is { } borrower) borrower(uiItemList[index], place);
        else if (IsOverHandsOrGear(place)) itemProxy.ActivateInventoryItem(index);
        else if (!Find($"{Inventory}/bg").Box().ContainsScreenPoint(place)) itemProxy.ThrowItem(index);
    }

    bool IsOverHandsOrGear(Vector2 place) => HandsAndGear.Any(path =>
        Find(path) is { ActiveInHierarchy: true } part && part.Box().ContainsScreenPoint(place));

    void OnCancelDragInventoryItem(object?[] slotAndPlace)
    {
        if (slotAndPlace is [int index, ..] && index == draggedSlot?.Index) CancelActiveInventoryDragWithoutThrow();
    }

    /// <summary>The two change places at once, so that the next move need not wait for the ghost to melt into its slot.</summary>
    void DropOnSlot(int index, int target, Vector2 screenPoint)
    {
        ShowItemDragGhost(itemProxy.Items[index], screenPoint);
        itemProxy.ChangItemPos(index, target);
        var start = Ghost.Box().AnchoredPosition;
        Tween.To(0, 1, GhostFlightSeconds, Fly).Eased(Ease.OutCubic).Unscaled().BoundTo(Ghost).OnComplete(HideItemDragGhost);

        void Fly(float share)
        {
            var goal = uiItemList[target].ItemGameObject.Box().BoundsIn(skin).Center;
            Ghost.Box().AnchoredPosition = Vector2.Lerp(start, goal, share);
            Ghost.Get<OpacityGroup>()!.Alpha = 1 - share;
        }
    }
}
