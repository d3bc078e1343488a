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

    /// <summary>Its record keeps only an id and a count: a sealed spell would lose its magic, a statue its creature.</summary>
    public static bool CanHold(ItemModel item) => item is not (ItemBoundMagicModel or ItemCreatureStatueModel);

    public static void Drop(TileSingleContainerEventData shown, Cell from)
    {
        if (shown.itemId != 0)
            from.Grid.Entities.Create(TileDrops.Request(shown.itemId, shown.itemNum, from.Center, ref Chance.Shared));
    }

    public override void InteractiveEvent() => TilePanels.Open(new SetSingleItemArgs(Root, OnClickCallAlertBack));

    /// <summary>The picker's answer: an item of the bag, or null to take out what is there.</summary>
    public void OnClickCallAlertBack(ItemModel? chosen)
    {
        if (!opened.StillStands || (chosen?.ItemId ?? 0) == new TileSingleContainerEventData(Root.ExtraData).itemId) return;

        // It may have been used up since he chose it.
        if (chosen is { ItemId: 0 }) return;
        if (chosen is null) SetSingleContainer(0, count: 1);
        else if (chosen.ItemData.IsEmpty) Debug.LogError($"选中道具配置不存在 itemId={chosen.ItemId}");
        else TakeFromBag(chosen);
    }

    void TakeFromBag(ItemModel chosen)
    {
        var bag = ItemProxy.Instance;
        var item = chosen.ItemData;
        int slot = bag.FindSlot(held => held == chosen && held.ItemCount > 0);
        if (slot < 0 || !CanHold(chosen) || !Accepts(Root.State, item)) return;

        // The count of gear and spells is their wear and their charges. It goes with them, but two pieces never become one.
        int count = item.IsEquipment || item.IsMagic ? chosen.ItemCount : 1;
        SetSingleContainer(item.Id, count);
        bag.CostItem(slot, item.Id, count);
    }

    void SetSingleContainer(int newItemId, int count)
    {
        // For a guest the host does it: he alone knows whether somebody else was quicker.
        if (NetGameManager.HasAuthority) Drop(new(Root.ExtraData), Root);

        var next = new TileSingleContainerEventData { itemId = newItemId, itemNum = count };
        TileExtraDataNetSync.PersistTileExtraData(Root.I, Root.J, Root.Type, next.InCode());
    }
}
