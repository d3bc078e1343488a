namespace Thornveil;

/// <summary>The moves between an enchantment table and the bag. A slot takes one piece: a magic, gear, or a blank.</summary>
public sealed class OpenEnchantmentTable : OpenContainer
{
    public OpenEnchantmentTable(Cell root) : base(root) => Refresh();

    public EnchantmentModel Model { get; private set; } = new(new());

    public static bool IsValidMaterial(ItemModel item) => item is { ItemCount: > 0 } and not ItemBoundMagicModel
        && (item.ItemData.IsMagic || item.ItemData.IsEquipment || BoundMagicItemUtil.IsBoundMagicTemplate(item.ItemId));

    /// <summary>Only what makes a pair with a material already there may go beside it.</summary>
    public bool CanPlaceInSlot(ItemModel item, int index)
    {
        var other = Model.GetSlot(1 - index);
        return Model.HasSpaceIn(index) && IsValidMaterial(item)
            && (other.IsEmpty || EnchantmentRuleRegistry.Match(OnePieceOf(item), other).IsValid);
    }

    public bool TryPlace(int bagSlot, int index)
    {
        if (!Refresh() || Bag.GetItem(bagSlot) is not { } item || !CanPlaceInSlot(item, index)) return false;
        var piece = OnePieceOf(item);
        Bag.CostItem(bagSlot, piece.itemId, piece.itemCount);
        Model.SetSlot(index, piece);
        Persist(Model.Data);
        return true;
    }

    public bool TryTake(int index)
    {
        if (!Refresh() || Model.GetSlot(index).IsEmpty) return false;
        if (!InventoryReceive.TryReceive(Model.GetSlot(index).ToItemModel())) return false;
        Model.SetSlot(index, default);
        Persist(Model.Data);
        return true;
    }

    protected override void Read(byte[] bytes) => Model = new(new(bytes));

    protected override void Work(float seconds)
    {
        if (!Model.IsProducing) return;
        if (Model.Tick(seconds)) TileManager.Instance.ViewOf(Root)?.ShowWorkDone();
        Persist(Model.Data);
    }

    static EnchantmentSlotData OnePieceOf(ItemModel item) =>
        new(item.ItemId, item.ToStack().Take(1).Count, item.ItemData.IsMagic ? item.ItemId : 0);
}
