namespace Thornveil;

/// <summary>A scroll or book with a magic sealed in it. The count is the charges of that magic.</summary>
public sealed class ItemBoundMagicModel(int itemId, int itemCount, int boundMagicId) : ItemModel(itemId, itemCount)
{
    public int BoundMagicId { get; } = boundMagicId;

    public bool IsScroll => BoundMagicItemUtil.IsScrollTemplate(ItemId);
    public bool IsBook => BoundMagicItemUtil.IsBookTemplate(ItemId);
    public MagicData BoundMagicData => ConfigManager.Instance.GetMagicDataByMagicId(BoundMagicId);

    /// <summary>Not as other items do: charges merge only where template and magic are the same.</summary>
    public override bool CanStackInInventory => false;

    ItemData MagicItem => ConfigManager.Instance.GetItemDataByItemId(BoundMagicId);

    public int GetChargeStackMax() => (MagicItem.IsEmpty ? ItemData : MagicItem).StackMax;

    public override string GetUIIconName() =>
        BoundMagicData.Id == 0 ? base.GetUIIconName() : BoundMagicItemUtil.GetElementIconName(BoundMagicData.Element, IsBook);

    public override string GetDisplayName() => BoundMagicItemUtil.BuildDisplayName(base.GetDisplayName(), MagicItem.NameKey);

    public override string GetDisplayDesc() => MagicItem.IsEmpty ? base.GetDisplayDesc() : MagicItem.Desc;

    public override ItemModel GetCopy() => ItemProxy.CreateBoundMagicItem(ItemId, ItemCount, BoundMagicId);
}
