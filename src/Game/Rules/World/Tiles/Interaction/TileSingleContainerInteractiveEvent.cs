using Thornveil.Network;
using static Thornveil.ItemData.ItemTagType;
using static Thornveil.TileStateConst;

namespace Thornveil;

/// <summary>A frame, stand, rack or plate: it takes one item from the bag, and drops the one it showed before.</summary>
public sealed class TileSingleContainerInteractiveEvent(Cell root) : TileInteractiveEventBase(root)
{
    readonly OpenedTile opened = new(root);

    public static bool Accepts(int containerState, ItemData item) => containerState switch
    {
        Item_Frame or Item_Frame_Brown => true,
        Armor_Stand => item.Tag == Cloth,
        Weapon_Rack => item.Tag is Tool or Weapon,
        Dinner_Plate => item.IsConsumable,
        _ => false,
    };

    public override void InteractiveEvent() => new SetSingleItemArgs(Root, OnClickCallAlertBack).Show();

    /// <summary>The picker's answer: an item, or 0 to take out what is there.</summary>
    public void OnClickCallAlertBack(int itemId)
    {
        if (!opened.StillStands || itemId == new TileSingleContainerEventData(Root.ExtraData).itemId) return;
        if (itemId == 0) SetSingleContainer(0, count: 1);
        else if (ConfigManager.Instance.TryGetValidItemDataByItemId(itemId, out var item)) TakeFromBag(item);
        else Log.Error($"选中道具配置不存在 itemId={itemId}");
    }

    void TakeFromBag(ItemData item)
    {
        var bag = ItemProxy.Instance;
        int slot = bag.FindSlot(held => held.ItemId == item.Id && held.ItemCount > 0);
        if (slot < 0 || !Accepts(Root.State, item)) return;

        // The count of gear and spells is their wear and their charges. It goes with them, but two pieces never become one.
        int count = item.IsEquipment || item.IsMagic ? bag.GetItem(slot)!.ItemCount : 1;
        SetSingleContainer(item.Id, count);
        bag.CostItem(slot, item.Id, count);
    }

    void SetSingleContainer(int newItemId, int count)
    {
        var shown = new TileSingleContainerEventData(Root.ExtraData);
        if (shown.itemId != 0)
            Root.Grid.Entities.Create(TileDrops.Request(shown.itemId, shown.itemNum, Root.Center, ref Chance.Shared));

        var next = new TileSingleContainerEventData { itemId = newItemId, itemNum = count };
        TileExtraDataNetSync.PersistTileExtraData(Root.I, Root.J, Root.Type, next.InCode());
    }
}
