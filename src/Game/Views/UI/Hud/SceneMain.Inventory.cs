using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

// The bag: a drawer that slides out of the left edge.
public sealed partial class SceneMain
{
    const string Inventory = "topLeft/inventory";
    const int OpeningTimeline = 0, ClosingTimeline = 1;

    InventoryUIItem[] uiItemList = [];

    /// <summary>The item that the info panel describes. A glance lasts only while the pointer stays on its slot.</summary>
    (int Index, ItemModel Item, bool IsGlance)? inventoryItemInfo;

    public IReadOnlyList<InventoryUIItem> UiItemList => uiItemList;

    public bool InventoryIsOpen { get; private set; }

    public void ShowInventory() => SlideInventory(open: true);

    /// <summary>It stays open while an item is being carried.</summary>
    public void HideInventory()
    {
        if (draggedSlot is not null) return;
        SlideInventory(open: false);
        HideInventoryItemInfo();
    }

    public void HideInventoryItemInfo()
    {
        inventoryItemInfo = null;
        HideView(nameof(PanelItemInfo));
    }

    void InitInventroy()
    {
        var template = Find($"{Inventory}/Mask/Grid").Children[0];
        uiItemList =
            [.. Enumerable.Range(0, ItemProxy.CAPACITY).Select(index => Own(new InventoryUIItem(CopySlot(index), index)))];
        template.Active = false;

        // The bag keeps the wheel from the world, or turning it here, as over the chest beside it, would select another item.
        Find($"{Inventory}/bg").Add(new WheelListener());
        Find($"{Inventory}/Mask").Add(new WheelListener());

        Listen(itemProxy, nameof(itemProxy.onItemChanged), OnItemChanged);
        Listen(itemProxy, nameof(itemProxy.onItemSelectItemChanged), OnSelectionChanged);
        Listen(itemProxy, nameof(itemProxy.onTileSelectItemChanged), OnSelectionChanged);
        AddObserver(InventoryUIItem.EVT_OnClick, OnClickInventoryUIItem);
        AddObserver(InventoryUIItem.EVT_OnFirstLongPress, OnFirstLongPressInventoryUIItem);
        AddObserver(InventoryUIItem.EVT_OnPointerExit, _ => EndGlance());

        SceneObject CopySlot(int index)
        {
            var slot = template.Instantiate(template.Parent);
            slot.Name = $"slot{index}";
            var hint = slot.GetInChildren<KeyHint>()!;
            hint.action += index;
            if (hint.action > GameAction.Slot5) hint.Object.DestroyNow();
            return slot;
        }
    }

    void SwitchInventory()
    {
        if (InventoryIsOpen) HideInventory();
        else ShowInventory();
    }

    void SlideInventory(bool open)
    {
        if (InventoryIsOpen == open) return;
        InventoryIsOpen = open;
        if (open) MarkWhatDeathLeaves();
        Find<PlayableDirectorUtil>(Inventory).Play(open ? OpeningTimeline : ClosingTimeline);
        if (open) GuideStep.Complete(GuideStep.MAIN_GUIDE_SHOW_INVENTORY);
    }

    /// <summary>Where all is kept, or all is lost, there is nothing to tell apart.</summary>
    void MarkWhatDeathLeaves()
    {
        var loss = PlayerDeathTombstoneUtil.GetDeathDropMode(CurrentWorld.Instance.WorldInfo.difficult);
        bool someStays = loss == DeathDropMode.BagWithoutQuickBar;
        Find($"{Inventory}/Mask/Kept").Active = Find($"{Inventory}/bg/KeptT").Active = someStays;
    }

    void UpdateInventory()
    {
        for (int index = 0; index < uiItemList.Length; index++) UpdateInventoryByIndex(index);
        UpdateSelections();
    }

    void UpdateInventoryByIndex(int index) => uiItemList[index].Item = itemProxy.GetItem(index);

    /// <summary>
    /// The info panel goes with its item, which may have been moved, or used up without a word from the bag. It also goes with
    /// the player: the picture of his death covers the bag, but not what lies over it.
    /// </summary>
    void FollowToldItem()
    {
        if (inventoryItemInfo is not (var index, var item, _)) return;
        bool isDead = World.Default!.Entities.Has<UnitDieComponent>(UnitManager.Instance.GetLocalPlayer());
        if (isDead || item.IsEmpty || item != itemProxy.GetItem(index)) HideInventoryItemInfo();
    }

    void UpdateSelections()
    {
        foreach (var slot in uiItemList)
            slot.Highlighted = !IsInventoryLent
                && (slot.Index == itemProxy.ItemSelectItemIndex || slot.Index == itemProxy.TileSelectItemIndex);
        UpdateItemSelectItemUI();
    }

    void OnSelectionChanged(int preIndex, int curIndex) => UpdateSelections();

    void OnItemChanged(int codeId, int index, int itemId)
    {
        if (codeId == ItemProxy.CODE_CLEAR_ITEM_LIST) UpdateInventory();
        else
        {
            UpdateInventoryByIndex(index);
            UpdateSelections();
        }
    }

    /// <summary>Gear is put on and sealed magic cast; all else shows what it is, and is selected if it has a use.</summary>
    void OnClickInventoryUIItem(object?[] slotAndPlace)
    {
        var slot = uiItemList[(int)slotAndPlace[0]!];
        if (ClickInventoryUIItemCallBack is { } borrower)
        {
            borrower(slot);
            return;
        }

        bool wasTold = inventoryItemInfo is { IsGlance: false } told && told.Index == slot.Index;
        HideInventoryItemInfo();
        if (slot.Item is not { IsEmpty: false } item || wasTold) return;

        // What comes off lies in the same slot, and the second click of a double one would put it on again.
        bool isGear = ItemProxy.IsDirectEquipItem(item);
        if (isGear && slot.ClickCount > 1) return;
        if (isGear || item is ItemBoundMagicModel) itemProxy.ClickInventoryItem(slot.Index);
        else
        {
            ShowInventoryItemInfo(slot, item, isGlance: false);
            if (item is ItemCreatureStatueModel || item.ItemData.Tag != ItemData.ItemTagType.Sundries)
                itemProxy.ActivateInventoryItem(slot.Index);
        }
    }

    void OnFirstLongPressInventoryUIItem(object?[] slotAndPlace)
    {
        var slot = uiItemList[(int)slotAndPlace[0]!];
        if (draggedSlot is not null || inventoryItemInfo?.Index == slot.Index) return;
        if (GetView<PanelNumberFilter>() is not null) return;
        if (slot.Item is { IsEmpty: false } item) ShowInventoryItemInfo(slot, item, isGlance: true);
    }

    void EndGlance()
    {
        if (inventoryItemInfo is { IsGlance: true }) HideInventoryItemInfo();
    }

    void ShowInventoryItemInfo(InventoryUIItem slot, ItemModel item, bool isGlance)
    {
        // A click can end while the drawer is already leaving, and the panel would stay behind.
        if (!InventoryIsOpen) return;
        inventoryItemInfo = (slot.Index, item, isGlance);
        new ItemInfoArgs(slot.ItemGameObject, item, GapToDrawersEdge(slot)).Show();
    }

    /// <summary>What describes one item must not hide the others.</summary>
    Vector2 GapToDrawersEdge(InventoryUIItem slot) =>
        new(Find($"{Inventory}/slider").Box().BoundsIn(skin).Right - slot.ItemGameObject.Box().BoundsIn(skin).Right, 0);
}
