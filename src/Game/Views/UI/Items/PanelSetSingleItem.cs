using Engine.Interface;
using Engine.Scene;
using static Thornveil.TileStateConst;

namespace Thornveil;

/// <summary>
/// Chooses what a frame, stand, rack or plate is to show: a click in the bag picks an item, a click on the shown one clears
/// it. Nothing moves until the panel closes and hands the choice to its opener.
/// Arguments: row, column, tile type, tile state, an item to show instead of the stored one, the callback, its follow data.
/// </summary>
public sealed class PanelSetSingleItem : ViewBase
{
    /// <param name="itemId">0 empties the tile.</param>
    public delegate void OnClickCallBack(int itemId, object?[]? args);

    const string SelectItem = "[CLK]SelectItem";

    int posI, posJ, tileState;
    OnClickCallBack? onClickCallBack;
    object?[]? followData;

    int crtItemId, crtItemNum;
    bool isClicked;
    SceneMain? sceneMain;

    protected override void OnInitDone() => AddObserver(SceneMain.HideAllPanel, OnHideAllPanel);

    protected override void OnDestroyStart() => RemoveObserver(SceneMain.HideAllPanel, OnHideAllPanel);

    protected override void OnAppearStart()
    {
        // The player has turned to the next frame without closing the panel.
        Finish();

        posI = Arg<int>(0);
        posJ = Arg<int>(1);
        tileState = Arg<int>(3);
        onClickCallBack = Arg<OnClickCallBack>(5);
        followData = Arg<object?[]>(6);
        var stored = new TileSingleContainerEventData(TileManager.Instance.GetTileExtraData(posI, posJ));
        Choose(Arg<int?>(4) ?? stored.itemId, stored.itemNum);

        TileManager.Instance.AddTileInteractiveStartComponent(posI, posJ);
        sceneMain = GetView<SceneMain>();
        sceneMain?.LendInventory(OnClickInventoryUIItem);
        var tile = ConfigManager.Instance.GetTileDataByTypeAndState((short)Arg<int>(2), (byte)tileState);
        Find<Label>("panel/NameT").Text = tile.Name;
    }

    // Not once it has faded: by then the next panel may have borrowed the bag.
    protected override void OnDisappearStart() => Finish();

    protected override void OnCLK(SceneObject target)
    {
        if (target.Name != SelectItem) return;
        isClicked = true;
        Choose(0, crtItemNum);
    }

    void OnHideAllPanel(object?[] none) => HideSelf();

    void OnClickInventoryUIItem(InventoryUIItem slot)
    {
        if (slot.Item is not { IsEmpty: false, ItemCount: > 0 } item || !CheckItemChoosable(item.ItemData)) return;
        isClicked = true;
        Choose(item.ItemId, item.ItemData.IsEquipment || item.ItemData.IsMagic ? item.ItemCount : 1);
    }

    bool CheckItemChoosable(ItemData item)
    {
        if (item.IsEmpty) return false;
        if (TileSingleContainerInteractiveEvent.Accepts(tileState, item)) return true;

        string? wanted = tileState switch
        {
            Armor_Stand => "请放入上装或套装",
            Weapon_Rack => "请放入工具或武器",
            Dinner_Plate => "请放入食物",
            _ => null,
        };
        if (wanted is not null) TipsManager.GetInstance().AddTips(wanted);
        return false;
    }

    void Choose(int itemId, int count)
    {
        crtItemId = itemId;
        crtItemNum = count;
        var icon = Find<Image>($"{SelectItem}/IconImage");
        icon.Object.Active = ConfigManager.Instance.TryGetValidItemDataByItemId(itemId, out var item);
        if (icon.Object.Active) icon.SetSpriteWithAtlas(ResourcePaths.ItemAtlas, item.Icon);
    }

    void Finish()
    {
        if (sceneMain.Alive()) sceneMain.TakeInventoryBack();
        sceneMain = null;
        if (!isClicked) return;

        isClicked = false;
        if (onClickCallBack is not null) onClickCallBack(crtItemId, followData);
        else TileManager.Instance.SetTileExtraData(posI, posJ, Record().InCode());

        TileSingleContainerEventData Record() => new() { itemId = crtItemId, itemNum = crtItemNum };
    }
}
