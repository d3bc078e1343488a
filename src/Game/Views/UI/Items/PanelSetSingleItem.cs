using Engine.Interface;
using Engine.Scene;
using static Thornveil.TileStateConst;

namespace Thornveil;

/// <summary>
/// Chooses what a frame, stand, rack or plate is to show: a click in the bag picks an item, a click on the shown one clears
/// it. Nothing moves until the panel closes and hands the choice to its opener.
/// </summary>
public sealed class PanelSetSingleItem : ViewBase<SetSingleItemArgs>
{
    const string SelectItem = "[CLK]SelectItem";

    /// <summary>Null for an empty frame.</summary>
    ItemModel? chosen;
    bool isClicked;

    protected override void OnAppearStart()
    {
        var root = Args.Root;
        Find<Label>("panel/NameT").Text = ConfigManager.Instance.GetTileDataByTypeAndState(root.Type, root.State).Name;
        ShowItem(new TileSingleContainerEventData(root.ExtraData).itemId);
        Own(TileLeash.Tie(this, root));

        isClicked = false;
        Defer(HandOverChoice);
        if (GetView<SceneMain>() is { } hud) Own(hud.LendInventory(OnClickInventoryUIItem, OnInventoryItemDropped));
    }

    protected override void OnCLK(SceneObject target)
    {
        if (target.Name != SelectItem) return;
        if (!Find($"{SelectItem}/IconImage").Active) Debug.Log("crtItemId == 0");
        Choose(null);
    }

    void OnClickInventoryUIItem(InventoryUIItem slot)
    {
        if (slot.Item is not { IsEmpty: false, ItemCount: > 0 } item) return;
        if (!TileSingleContainerInteractiveEvent.CanHold(item)) TipsManager.GetInstance().AddTips("这个摆不上去");
        else if (TileSingleContainerInteractiveEvent.Accepts(Args.Root.State, item.ItemData)) Choose(item);
        else if (WhatItWants(Args.Root.State) is { } wanted) TipsManager.GetInstance().AddTips(wanted);
    }

    void OnInventoryItemDropped(InventoryUIItem slot, Vector2 screenPoint)
    {
        if (Find("panel").Box().ContainsScreenPoint(screenPoint)) OnClickInventoryUIItem(slot);
    }

    static string? WhatItWants(int tileState) => tileState switch
    {
        Armor_Stand => "请放入上装或套装",
        Weapon_Rack => "请放入工具或武器",
        Dinner_Plate => "请放入食物",
        _ => null,
    };

    void Choose(ItemModel? item)
    {
        isClicked = true;
        chosen = item;
        ShowItem(item?.ItemId ?? 0);
    }

    void ShowItem(int itemId)
    {
        var icon = Find<Image>($"{SelectItem}/IconImage");
        icon.Object.Active = ConfigManager.Instance.TryGetValidItemDataByItemId(itemId, out var item);
        if (icon.Object.Active) icon.SetItemIcon(item.Icon);
    }

    void HandOverChoice()
    {
        if (isClicked) Args.Chosen(chosen);
    }
}
