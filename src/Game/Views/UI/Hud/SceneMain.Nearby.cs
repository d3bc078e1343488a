using Engine.Interface;
using Engine.Scene;
using ThornveilPlayerSystem;

namespace Thornveil;

// The wheel of things that the player could use where he stands, the two buttons beside it, and the button to mount.
public sealed partial class SceneMain
{
    const string Nearby = "topRight/interactiveScrollView", GuardianIcon = "Boss Fight Fortress Guardian";
    const int NearbyRows = 7;
    const float UnselectedScale = 0.8f, UnselectedAlpha = 0.6f;

    PlayerInteractiveGetSystem nearby = null!;
    CraftingItemScrollView interactiveScrollView = null!;

    /// <summary>The rows show what was there before. They outlast a panel that hides them, and his choice with them.</summary>
    bool areRowsStale = true;

    NearbyThing SelectedThing => nearby.Things.ElementAtOrDefault(nearby.selectedIndex);

    /// <summary>A plant is shown by its fruit, and a tile that is no item itself by what it gives.</summary>
    static string? IconOf(NearbyThing thing)
    {
        if (thing.IsGuardian) return GuardianIcon;
        var tables = ConfigManager.Instance;
        var tile = tables.GetTileDataByTileId(thing.ItemId);
        int itemId = tile.GenFruits ? tile.UpdateInfo.Second : thing.ItemId;
        if (tables.GetItemDataByItemId(itemId).Icon is { Length: > 0 } own) return own;
        var drops = tile.DropItems;
        for (int index = 0; index < drops.Count; index++)
            if (tables.GetItemDataByItemId(drops[index].ItemId).Icon is { Length: > 0 } icon) return icon;
        return null;
    }

    static void MarkRow(SceneObject? row, bool isSelected)
    {
        row?.LocalScale = new(isSelected ? 1 : UnselectedScale);
        row?.Get<OpacityGroup>()!.Alpha = isSelected ? 1 : UnselectedAlpha;
    }

    void InitInteractiveScrollView()
    {
        nearby = World.Default!.GetSystem<PlayerInteractiveGetSystem>();
        interactiveScrollView = Find<CraftingItemScrollView>(Nearby);
        interactiveScrollView.onItemUpdate = OnInteractiveItemUpdate;
        interactiveScrollView.onSelectIndexChange = OnInteractiveSelectIndexChange;
        interactiveScrollView.Object.Active = false;
        Listen(nearby, nameof(nearby.onShowInteractivePanel), OnShowInteractivePanel);
        AddObserver(NotifName.UPDATE_MOUNT_BTN, OnUpdateMountBtn);
    }

    void OnUpdateMountBtn(object?[] args)
    {
        if (args is not [bool canMount]) return;
        Find("topRight/RideArea/[CLK]mountBtn").Active = canMount;
        Debug.Log($"[UI] 更新骑乘按钮显示状态: {canMount}");
    }

    void OnShowInteractivePanel(bool show, bool isSame)
    {
        var list = interactiveScrollView.Object;
        list.Active = show && !controlCancelAreaGo.Active && !IsInventoryLent;
        var look = list.Get<OpacityGroup>()!;
        look.Alpha = nearby.IsSettled ? 1 : 0;
        look.TakesPointers = nearby.IsSettled;

        areRowsStale |= !isSame;
        if (list.Active && areRowsStale)
        {
            areRowsStale = false;
            interactiveScrollView.Rebuild(nearby.Things.Count, NearbyRows);
        }
        nearby.selectedIndex = list.Active ? interactiveScrollView.CenterIndex : -1;
    }

    void OnInteractiveItemUpdate(SceneObject row, int index)
    {
        var icon = row.Find("Icon")!.Get<Image>()!;
        if (IconOf(nearby.Things[index]) is { } name) icon.SetSpriteWithAtlas(AtlasName.Item, name);
        else icon.Sprite = Pictures.Named("hand");
        MarkRow(row, isSelected: false);
    }

    void OnInteractiveSelectIndexChange(SceneObject? row, int index, bool isSelected)
    {
        MarkRow(row, isSelected);
        if (!isSelected) return;
        nearby.selectedIndex = index;
        var tile = TileManager.Instance.Grid[SelectedThing.Entity].Data;
        Find($"{Nearby}/BtnArea/[CLK]interactive").Active = SelectedThing.IsGuardian || tile.CanInteractive;
        Find($"{Nearby}/BtnArea/[CLK]shape").Active = tile.VariousShapes;
    }

    /// <summary>The key puts away the panel of a tile, which it may have opened. What a panel covers it does not use.</summary>
    void UseNearbyOrPutAway()
    {
        bool isAtATile = Views!.GetPanelViews_Active().Any(panel => panel.Object.Get<TileLeash>() is not null);
        if (isAtATile) TilePanels.CloseAll();
        else if (IsUncovered(interactiveScrollView.Object)) nearby.UseSelected();
    }

    void ChangeSelectedShape()
    {
        if (SelectedThing is { Entity.IsNone: false, IsGuardian: false } tile) TileManager.Instance.ChangeShape(tile.Entity);
    }
}
