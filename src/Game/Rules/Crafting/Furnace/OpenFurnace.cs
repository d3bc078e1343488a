using Thornveil.Network;

namespace Thornveil;

/// <summary>
/// The moves between a furnace and the bag. What is taken out is taken whole, or stays if the bag cannot hold it.
/// </summary>
public sealed class OpenFurnace : OpenContainer
{
    /// <summary>
    /// The fuel that a guest has taken. Older news from the host may still show it, and it must not be taken twice.
    /// </summary>
    int? pendingFuelTakeItemId;

    public OpenFurnace(Cell root) : base(root) => Update(0);

    public FurnaceModel Model { get; private set; } = new(new());

    public static bool IsSource(ItemModel item) => FurnaceInfoProvider.Instance.ContainInputItemId(item.ItemId);

    public static bool IsFuel(ItemModel item) => FuelInfoProvider.Instance.IsFuel(item.ItemId);

    public void PutSource(int bagSlot, int pieces)
    {
        if (Refresh()) Put(bagSlot, pieces, IsSource, Model.Source, Model.AddSrc);
    }

    public void PutFuel(int bagSlot, int pieces)
    {
        if (Refresh()) Put(bagSlot, pieces, IsFuel, Model.Store, Model.AddFuel);
    }

    public void TakeSource()
    {
        if (Refresh()) TryTake(Model.Source, Model.ClearSrc);
    }

    public void TakeFuel()
    {
        if (!Refresh() || pendingFuelTakeItemId is not null) return;
        var fuel = Model.Store;
        if (TryTake(fuel, Model.ClearFuel) && !NetGameManager.HasAuthority) pendingFuelTakeItemId = fuel.ItemId;
    }

    public void Harvest()
    {
        if (!Refresh()) return;
        var products = Model.Output;
        if (!TryTake(products, Model.CommitHarvest) || NetGameManager.HasAuthority) return;

        // Elsewhere the work counts as it is done, but a guest's is done in the host's game.
        AchievementService.Instance.Report(AchievementConditionType.SmeltItem, products.ItemId, products.Count);
    }

    protected override void Read(byte[] bytes)
    {
        Model = new(new(bytes));
        if (Model.Store.ItemId != pendingFuelTakeItemId) pendingFuelTakeItemId = null;
    }

    protected override void Work(float seconds)
    {
        if (Model.CatchUp()) Persist(Model.CreateTileData());
    }

    void Put(int bagSlot, int pieces, Predicate<ItemModel> fits, ItemAmount held, Func<ItemAmount, ItemAmount> add)
    {
        if (Bag.GetItem(bagSlot) is not { } item || !fits(item)) return;
        var offered = item.ToStack().Take(pieces);

        // A host takes a guest's word for no more than a full stack.
        if (!NetGameManager.HasAuthority && held.ItemId == offered.ItemId && held.Item.CanStack)
            offered = offered.Take(held.SpaceFor(offered));
        if (offered.IsEmpty) return;

        Bag.CostItem(bagSlot, offered.ItemId, offered.Count);
        var displaced = add(offered);
        Persist(Model.CreateTileData());
        Bag.PickItem(displaced.ToModel());
    }

    bool TryTake(ItemAmount stack, Action clear)
    {
        if (stack.IsEmpty || !InventoryReceive.TryReceive(stack.ToModel())) return false;
        clear();
        Persist(Model.CreateTileData());
        return true;
    }
}
