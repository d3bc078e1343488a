using Engine.Interface;
using static Thornveil.EnchantmentConst;

namespace Thornveil;

/// <summary>An enchantment table beside the bag: either place takes any material that makes a pair with the other.</summary>
public sealed class PanelEnchantment : WorkplacePanel<OpenEnchantmentTable>
{
    EnchantmentModel Model => Container.Model;

    protected override OpenEnchantmentTable Open(Cell root) => new(root);

    protected override void OnInitDone()
    {
        base.OnInitDone();
        Listen(ContainerSyncSystem.Instance, nameof(ContainerSyncSystem.ContainerProgressReceived), OnRemoteProgress);
    }

    protected override void OnAppearStart()
    {
        ChosenPlace = null;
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
        slot.Highlighted = ChosenPlace is { } index && slot.Item is { } item && Container.CanPlaceInSlot(item, index);

    protected override void OnClickInventoryUIItem(InventoryUIItem slot, ItemModel item)
    {
        if (ChosenPlace is not { } index || !Container.CanPlaceInSlot(item, index)) return;
        if (item.CanStackInInventory) AskCount(slot, item, most: 1, _ => Place());
        else Place();

        void Place()
        {
            if (Container.TryPlace(slot.Index, index)) ChosenPlace = null;
        }
    }

    protected override void TakeBack(int place)
    {
        if (Container.TryTake(place)) ChosenPlace = null;
    }

    protected override void TakeProduct() => Container.TryTake(OutputSlotIndex);

    void OnRemoteProgress(int tileI, int tileJ, float progress)
    {
        if (active && (tileI, tileJ) == (Args.Root.I, Args.Root.J)) Find<Image>("PivotR/outputPB").FillAmount = progress;
    }
}
