using Engine.Input;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

// Carrying stacks within the chest, and between it and the bag. The mouse picks a stack up at once. A finger holds it first,
// which also shows what it is; a finger that moves right away scrolls.
public sealed partial class PanelChest
{
    /// <summary>How far a finger that holds a stack must move before it carries it, in units of the canvas.</summary>
    const float ChestDragStartDistance = 60;

    bool wasLongPress;
    int? carriedSlot;

    ScrollRect Scroll => scrollView.scrollRect;

    protected override void OnInventoryItemDropped(InventoryUIItem bagSlot, Vector2 screenPoint)
    {
        if (ChestSlotAt(screenPoint) is { } slot) Container.MoveInventoryToChestSlot(bagSlot.Index, slot);
        else if (IsOverGrid(screenPoint)) Container.Put(bagSlot.Index, int.MaxValue);
    }

    void BindPointer(SceneObject cell, int slot)
    {
        var pointer = UIPointerUtil.Get(cell.Find("SelectArea")!);
        pointer.onPointerDown = _ => wasLongPress = false;
        pointer.onFirstLongPress = _ =>
        {
            wasLongPress = true;
            HidePopups();
            TellOf(cell, slot);
        };
        pointer.onRest = _ => TellOf(cell, slot);
        pointer.onPointerExit = pointer.onPointerUp = _ => HideView(nameof(PanelItemInfo));
        pointer.onPointerClick = _ =>
        {
            if (!wasLongPress) OnClickChestSlot(cell, slot);
        };
        pointer.onBeginDrag = drag =>
        {
            if (Container[slot].IsEmpty || (Touches.AreInUse && !wasLongPress)) Scroll.OnBeginDrag(drag);
            else if (!Touches.AreInUse) PickUp(cell, slot, drag.Position);
        };
        pointer.onDrag = drag => OnDrag(cell, slot, drag);
        pointer.onEndDrag = OnEndDrag;
    }

    void TellOf(SceneObject cell, int slot)
    {
        if (!Container[slot].IsEmpty && AskedSlot is null && carriedSlot is null)
            new ItemInfoArgs(cell, Container[slot].ToModel()).Show();
    }

    void OnDrag(SceneObject cell, int slot, PointerEvent drag)
    {
        var way = skin.Box().ScreenToLocal(drag.Position) - skin.Box().ScreenToLocal(drag.PressPosition);
        if (Scroll.IsDragging) Scroll.OnDrag(drag);
        else if (carriedSlot is not null) Hud?.MoveItemDragGhost(drag.Position);
        else if (wasLongPress && way?.Length() >= ChestDragStartDistance) PickUp(cell, slot, drag.Position);
    }

    void PickUp(SceneObject cell, int slot, Vector2 screenPoint)
    {
        HidePopups();
        wasLongPress = false;
        carriedSlot = slot;
        cell.ShowItem(null);
        Hud?.ShowItemDragGhost(Container[slot].ToModel(), screenPoint);
    }

    void OnEndDrag(PointerEvent drag)
    {
        if (Scroll.IsDragging) Scroll.OnEndDrag(drag);
        if (carriedSlot is not { } from) return;
        CancelChestDrag();
        if (drag.IsCanceled) return;
        if (ChestSlotAt(drag.Position) is { } to) Container.SwapOrMergeChestSlots(from, to);
        else if (Hud is not null && Hud.TryGetInventorySlotIndexAtScreen(drag.Position, out int bagSlot))
            Container.MoveChestToInventorySlot(from, bagSlot);
    }

    void CancelChestDrag()
    {
        if (carriedSlot is not { } slot) return;
        carriedSlot = null;
        Hud?.HideItemDragGhost();
        scrollView.UpdateData(slot);
    }

    bool IsOverGrid(Vector2 screenPoint) => Scroll.Viewport!.ContainsScreenPoint(screenPoint);

    int? ChestSlotAt(Vector2 screenPoint)
    {
        if (!IsOverGrid(screenPoint)) return null;
        for (int slot = 0; slot < Container.SlotCount; slot++)
            if (scrollView.GetGameObject(slot)?.Box().ContainsScreenPoint(screenPoint) == true) return slot;
        return null;
    }
}
