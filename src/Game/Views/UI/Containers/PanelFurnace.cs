using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>A furnace beside the bag: one place for what melts, one for what burns.</summary>
public sealed class PanelFurnace : WorkplacePanel<OpenFurnace>
{
    const int SourcePlace = 0, FuelPlace = 1;

    FurnaceModel Model => Container.Model;

    protected override OpenFurnace Open(Cell root) => new(root);

    protected override void Redraw()
    {
        Find("PivotR/srcItem").ShowItem(Model.Source.ToModel());
        Find("PivotR/storeFuelItem").ShowItem(Model.Store.ToModel());

        // Until the first product is done, the one that is being made shows with a count of 0.
        var output = Model.Output.IsEmpty ? new(Model.Recipe.Output.ItemId, 0) : Model.Output;
        Find("PivotR/outputItem").Active = output.ItemId != 0;
        Find("PivotR/outputItem").ShowItem(ItemProxy.CreateItem(output.ItemId, output.Count));

        // Ore over a wood fire: all of the wood burns, and nothing comes of it.
        Find("PivotR/TooCold").Active = output.ItemId == 0 && Model.IsBurning && !Model.Source.IsEmpty;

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
        slot.Available = slot.Highlighted || ChosenPlace is null;
        slot.ShowFire = ChosenPlace == FuelPlace;
    }

    protected override void OnCLK(SceneObject target)
    {
        base.OnCLK(target);
        if (target.Name == "[CLK]guide") ShowView(nameof(PanelFurnaceGuide));
    }

    protected override void TakeBack(int place)
    {
        Choose(place);
        if (place == SourcePlace) Container.TakeSource();
        else Container.TakeFuel();
    }

    protected override void TakeProduct() => Container.Harvest();

    protected override void OnClickInventoryUIItem(InventoryUIItem slot, ItemModel item)
    {
        if (!Fits(item)) return;
        Action<int, int> put = ChosenPlace == SourcePlace ? Container.PutSource : Container.PutFuel;
        AskCount(slot, item, item.ToStack().Pieces, pieces => put(slot.Index, pieces));
    }

    bool Fits(ItemModel item) => ChosenPlace switch
    {
        SourcePlace => OpenFurnace.IsSource(item),
        FuelPlace => OpenFurnace.IsFuel(item),
        _ => false,
    };
}
