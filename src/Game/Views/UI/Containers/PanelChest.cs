using Engine.Scene;
using Vesk.Utils.Components;
using static Thornveil.ChestGuideStep;

namespace Thornveil;

/// <summary>A chest or tombstone beside the bag. A click on a slot of either asks how many are to go across.</summary>
public sealed partial class PanelChest : ContainerPanel<OpenChest>
{
    ScrollView scrollView = null!;

    protected override OpenChest Open(Cell root) => new(root);

    protected override void OnInitDone()
    {
        scrollView = Find<ScrollView>("panel/ScrollView");
        scrollView.onItemUpdate = OnItemUpdate;
    }

    protected override void OnAppearStart()
    {
        base.OnAppearStart();
        Defer(CancelChestDrag);
    }

    protected override void Redraw()
    {
        CancelChestDrag();
        scrollView.New(Container.SlotCount, resetContentPos: state != VState.appeared);
    }

    protected override void ShowProgress()
    {
        foreach (var cell in scrollView.GetGameObjects()) cell.Find("highLight")!.Active = cell == AskedSlot;
    }

    protected override void Mark(InventoryUIItem slot) => slot.Highlighted = slot.ItemGameObject == AskedSlot;

    protected override void OnCLK(SceneObject target)
    {
        HidePopups();
        switch (target.Name)
        {
            case "[CLK]sort": Container.Sort(); break;
            case "[CLK]get": Container.ChestToPackage(); break;
            case "[CLK]put": Container.PackageToChest(); break;
        }
    }

    protected override void OnClickInventoryUIItem(InventoryUIItem slot, ItemModel item)
    {
        if (OpenChest.Accepts(item)) AskCount(slot, item, item.ToStack().Pieces, pieces => Container.Put(slot.Index, pieces));
        ChestGuideStep.Complete(CHEST_GUIDE_SELECT_INVENTORY_ITEM);
    }

    void OnItemUpdate(SceneObject cell, int slot)
    {
        cell.Name = $"{slot}";
        cell.ShowItem(Container[slot].ToModel());
        BindPointer(cell, slot);
    }

    void OnClickChestSlot(SceneObject cell, int slot)
    {
        var stack = Container[slot];
        if (slot == 0 && !stack.IsEmpty) ChestGuideStep.Complete(CHEST_GUIDE_SELECT_CHEST_ITEM);
        if (stack.IsEmpty) HidePopups();
        else AskCount(cell, stack.ToModel(), stack.Pieces, pieces =>
        {
            if (Container[slot].ItemId == stack.ItemId) Container.Take(slot, pieces);
        });
    }
}
