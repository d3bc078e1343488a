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

    public override void InteractiveEvent() => TilePanels.Open(
        "PanelSetSingleItem", Root.I, Root.J, (int)Root.Type, (int)Root.State, null, new Action<int>(OnClickCallAlertBack));

    /// <summary>The picker's answer: an item, or 0 to take out what is there.</summary>
    public void OnClickCallAlertBack(int itemId)
    {
        if (!opened.StillStands) return;
        if (itemId == 0) Exchange(0, count: 1);
        else if (!ConfigManager.Instance.TryGetValidItemDataByItemId(itemId, out var item))
            Log.Error($"选中道具配置不存在 itemId={itemId}");
        else if (Accepts(Root.State, item) && ItemProxy.Instance.GetItemCount(itemId) is > 0 and var owned)
        {
            // The count of gear and spells is their wear and their charges, and goes with them.
            Exchange(itemId, item.IsEquipment || item.IsMagic ? owned : 1);
        }
    }

    void Exchange(int itemId, int count)
    {
        var shown = new TileSingleContainerEventData(Root.ExtraData);
        if (shown.itemId == itemId) return;
        if (shown.itemId != 0)
            Root.Grid.Entities.Create(TileDrops.Request(shown.itemId, shown.itemNum, Root.Center, ref Chance.Shared));

        var next = new TileSingleContainerEventData { itemId = itemId, itemNum = count };
        TileExtraDataNetSync.PersistTileExtraData(Root.I, Root.J, Root.Type, next.InCode());
        if (itemId != 0) ItemProxy.Instance.CostItem(itemId, count);
    }
}
