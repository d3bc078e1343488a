using Engine.Interface;
using Engine.Scene;
using Vesk.Utils.Components;

namespace Thornveil;

/// <summary>
/// A furnace beside the bag. The player says whether he brings a source or fuel, and then clicks it in the bag.
/// </summary>
public sealed class PanelFurnace : ContainerPanel<OpenFurnace>
{
    enum SelState { UnClicked, Source, Fuel }

    SelState selState;

    FurnaceModel Model => Container.Model;

    protected override OpenFurnace Open(Cell root) => new(root);

    protected override void OnInitDone() =>
        EventTriggerListener.Get(Find("PivotR/outputItem/BgImage")).onClick = _ => Container.Harvest();

    protected override void Redraw()
    {
        Find("PivotR/srcItem").ShowItem(Model.Source.ToModel());
        Find("PivotR/storeFuelItem").ShowItem(Model.Store.ToModel());

        // Until the first product is done, the one that is being made shows with a count of 0.
        var output = Model.Output.IsEmpty ? new(Model.Recipe.Output.ItemId, 0) : Model.Output;
        Find("PivotR/outputItem").Active = output.ItemId != 0;
        Find("PivotR/outputItem").ShowItem(ItemProxy.CreateItem(output.ItemId, output.Count));

        bool isAtWork = !Model.Source.IsEmpty || !Model.Output.IsEmpty;
        Find("PivotR/arrowImg").Active = isAtWork;
        Find("PivotR/[CLK]input").Active = !isAtWork;
        Find("PivotR/[CLK]burn").Active = Model.Store.IsEmpty && !Model.IsBurning;
        Find("PivotR/fireGrid").ShowFlames(Model.Source.IsEmpty ? 0 : Model.Burning.Temperature);
        ShowProgress();
    }

    protected override void ShowProgress()
    {
        Find<Image>("PivotR/burnPB").FillAmount = Model.FuelLeft;
        Find<Image>("PivotR/outputPB").FillAmount = Model.Progress;
    }

    protected override void Mark(InventoryUIItem slot)
    {
        slot.Highlighted = slot.Item is { } item && Fits(item);
        slot.Available = slot.Highlighted || selState == SelState.UnClicked;
        slot.ShowFire = selState == SelState.Fuel;
    }

    protected override void OnCLK(SceneObject target)
    {
        HidePopups();
        switch (target.Name)
        {
            case "[CLK]input": Choose(SelState.Source); break;
            case "[CLK]burn": Choose(SelState.Fuel); break;
            case "[CLK]getInput":
                Choose(SelState.Source);
                Container.TakeSource();
                break;
            case "[CLK]getFuel":
                Choose(SelState.Fuel);
                Container.TakeFuel();
                break;
            case "[CLK]guide": ShowView(nameof(PanelFurnaceGuide)); break;
        }
    }

    protected override void OnClickInventoryUIItem(InventoryUIItem slot, ItemModel item)
    {
        if (!Fits(item)) return;
        Action<int, int> put = selState == SelState.Source ? Container.PutSource : Container.PutFuel;
        AskCount(slot, item, item.ToStack().Pieces, pieces => put(slot.Index, pieces));
    }

    protected override void OnInventoryItemDropped(InventoryUIItem slot, Vector2 screenPoint)
    {
        if (Find("PivotR/srcItem").Rect().ContainsScreenPoint(screenPoint)) selState = SelState.Source;
        else if (Find("PivotR/storeFuelItem").Rect().ContainsScreenPoint(screenPoint)) selState = SelState.Fuel;
        else return;
        OnClickInventorySlot(slot);
    }

    void Choose(SelState what)
    {
        selState = what;
        Hud?.ShowInventory();
    }

    bool Fits(ItemModel item) => selState switch
    {
        SelState.Source => OpenFurnace.IsSource(item),
        SelState.Fuel => OpenFurnace.IsFuel(item),
        _ => false,
    };
}
