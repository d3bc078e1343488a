using Engine.Interface;
using Engine.Scene;
using Vesk.Utils.Components;
using static Thornveil.EnchantmentModel;

namespace Thornveil;

/// <summary>
/// An enchantment table beside the bag. The player chooses one of its two slots, and then clicks a material in the bag.
/// </summary>
public sealed class PanelEnchantment : ContainerPanel<OpenEnchantmentTable>
{
    /// <summary>The slot that the player is about to fill.</summary>
    int? chosenSlot;

    EnchantmentModel Model => Container.Model;

    protected override OpenEnchantmentTable Open(Cell root) => new(root);

    protected override void OnInitDone()
    {
        EventTriggerListener.Get(Find("PivotR/outputItem/BgImage")).onClick = _ => Container.TryTake(OutputSlotIndex);
        Listen(ContainerSyncSystem.Instance, nameof(ContainerSyncSystem.ContainerProgressReceived), OnRemoteProgress);
    }

    protected override void OnAppearStart()
    {
        chosenSlot = null;
        ItemProxy.Instance.NormalizeInventoryMagicInstances();
        base.OnAppearStart();
    }

    protected override void Redraw()
    {
        var table = Model.Data;
        Find("PivotR/srcItem").ShowItem(table.Input0.ToItemModel());
        Find("PivotR/storeFuelItem").ShowItem(table.Input1.ToItemModel());
        Find("PivotR/outputItem").ShowItem(table.Output.ToItemModel());
        Find("PivotR/outputItem").Active = !table.Output.IsEmpty;
        Find("PivotR/[CLK]input").Active = Model.HasSpaceIn(0);
        Find("PivotR/[CLK]burn").Active = Model.HasSpaceIn(1);
        Find("PivotR/arrowImg").Active = table.slots.Any(slot => !slot.IsEmpty);
        Find<Image>("PivotR/outputPB").FillAmount = Model.Progress;
        TileManager.Instance.ViewOf(Args.Root)?.ShowRunning(Model.IsProducing);
    }

    protected override void Mark(InventoryUIItem slot) =>
        slot.Highlighted = chosenSlot is { } index && slot.Item is { } item && Container.CanPlaceInSlot(item, index);

    protected override void OnCLK(SceneObject target)
    {
        HidePopups();
        switch (target.Name)
        {
            case "[CLK]input": Choose(0); break;
            case "[CLK]burn": Choose(1); break;
            case "[CLK]getInput": TakeBack(0); break;
            case "[CLK]getFuel": TakeBack(1); break;
        }
    }

    protected override void OnClickInventoryUIItem(InventoryUIItem slot, ItemModel item)
    {
        if (chosenSlot is not { } index || !Container.CanPlaceInSlot(item, index)) return;
        if (item.CanStackInInventory) AskCount(slot, item, most: 1, _ => Place());
        else Place();

        void Place()
        {
            if (Container.TryPlace(slot.Index, index)) chosenSlot = null;
        }
    }

    protected override void OnInventoryItemDropped(InventoryUIItem slot, Vector2 screenPoint)
    {
        if (Find("PivotR/srcItem").Rect().ContainsScreenPoint(screenPoint)) chosenSlot = 0;
        else if (Find("PivotR/storeFuelItem").Rect().ContainsScreenPoint(screenPoint)) chosenSlot = 1;
        else return;
        OnClickInventorySlot(slot);
    }

    void Choose(int index)
    {
        chosenSlot = index;
        Hud?.ShowInventory();
    }

    void TakeBack(int index)
    {
        if (Container.TryTake(index)) chosenSlot = null;
    }

    void OnRemoteProgress(int tileI, int tileJ, float progress)
    {
        if (active && (tileI, tileJ) == (Args.Root.I, Args.Root.J)) Find<Image>("PivotR/outputPB").FillAmount = progress;
    }
}
