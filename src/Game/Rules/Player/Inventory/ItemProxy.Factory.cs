namespace Thornveil;

// The right kind of model for an item.
public sealed partial class ItemProxy
{
    public static ItemModel CreateEmptyItem() => new(0, 0);

    /// <summary>A creature kind above 0 makes it a statue, whatever the item. The statue of kind 0 is an alpaca.</summary>
    public static ItemModel CreateItem(
        int itemId, int itemCount, short statueCreatureKind = 0, byte statueLoopAnima = 0, bool statueFaceLeft = false)
    {
        if (statueCreatureKind > 0 || itemId == ItemCreatureStatueModel.PETRIFICATION_STATUE_ITEM_ID)
            return new ItemCreatureStatueModel(itemId, itemCount, statueCreatureKind, statueLoopAnima, statueFaceLeft);
        return ConfigManager.Instance.GetItemDataByItemId(itemId).IsMagic
            ? MagicProxy.CreateItemMagicModel(itemId, itemCount)
            : new ItemModel(itemId, itemCount);
    }

    /// <summary>The model for a pile that is picked up.</summary>
    public static ItemModel CreateItem(ItemUnitComponent pile) => pile.boundMagicId > 0
        ? CreateBoundMagicItem(pile.itemId, pile.count, pile.boundMagicId)
        : CreateItem(pile.itemId, pile.count, pile.statueCreatureKind, pile.statueLoopAnima, pile.statueFaceLeft);

    /// <summary>Without an item, a magic or charges it is empty.</summary>
    public static ItemBoundMagicModel CreateBoundMagicItem(int itemId, int itemCount, int boundMagicId) =>
        itemId == 0 || itemCount < 1 || boundMagicId < 1 ? new(0, 0, 0) : new(itemId, itemCount, boundMagicId);

    /// <summary>All that there is to know of a model, as a pile in the world carries it.</summary>
    public static ItemUnitComponent ToPile(ItemModel model) => model switch
    {
        ItemBoundMagicModel bound => new(model.ItemId, model.ItemCount, boundMagicId: bound.BoundMagicId),
        ItemCreatureStatueModel statue =>
            new(model.ItemId, model.ItemCount, statue.CreatureKind, statue.LoopAnima, statue.FaceLeft),
        _ => new(model.ItemId, model.ItemCount),
    };
}
