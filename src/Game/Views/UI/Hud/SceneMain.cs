using Engine.Scene;
using ThornveilPlayerSystem;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>
/// The HUD: the scene that lies over a world while it is played. Only what can be seen of it catches pointers; all other
/// presses are the world's. This file: its life and its buttons.
/// </summary>
public sealed partial class SceneMain : ViewBase
{
    /// <summary>The parts of the skin that have no code behind them. Whoever brings one to life takes it off this list.</summary>
    static readonly string[] Dormant =
    [
        "pointerEvent", "topCenter", "bottomLeft", "bottomCenter", "bottomRight", "rightCenter",
        "[CLK]magic", "[CLK]guideBtn", "guide", "topLeft/inventory/inventoryDragOpenArea",
        "topRight/[CLK]chat", "topRight/[CLK]miniMapSwitch", "topRight/[CLK]collection", "topRight/[CLK]achievement",
        "topRight/interactiveScrollView", "topRight/RideArea",
    ];

    ItemProxy itemProxy = null!;
    ThornveilSaveSystem saveSystem = null!;

    protected override void OnInitDone()
    {
        foreach (string path in Dormant) Find(path).Active = false;
        itemProxy = ItemProxy.Instance;
        Find("[CLK]HideAllPanel").Active = false;
        InitInventroy();
        InitItemDrag();
        InitControls();
        InitCharactorInfo();
        InitGameSave();
        InitPickTip();
    }

    protected override void OnAppearStart() => UpdateInventory();

    // The HUD outlasts a change of world, the player's model does not.
    protected override void OnLateUpdate()
    {
        if (state is VState.appearing or VState.appeared)
            FollowPlayerModel(World.Default!.GetSystem<PlayerDataSystem>().PlayerModel);
    }

    protected override void OnCLK(SceneObject target)
    {
        switch (target.Name)
        {
            case "[CLK]gameSetting": ShowSettings(); break;
            case "[CLK]InventorySwitch": SwitchInventory(); break;
            case "[CLK]HideAllPanel": PostNotification(HideAllPanel); break;
            case "[CLK]Sort": itemProxy.SortItemList(); break;
            case "[CLK]digMode": input.DigTileMode = !input.DigTileMode; break;
            case "[CLK]buildMode": input.BuildMode = !input.BuildMode; break;
            case "[CLK]continueBuildMode": builder.SwitchContinueMode(); break;
            case "[CLK]revoke": builder.Revoke(); break;
            case "[CLK]charactorInfo": ShowView(nameof(PanelHeadDetails)); break;
        }
    }

    protected internal override void OnEscape() => ShowSettings();

    void ShowSettings()
    {
        CancelActiveInventoryDragWithoutThrow();
        HideInventoryItemInfo();
        ShowView(nameof(PanelGameSettings));
    }

    void InitGameSave()
    {
        saveSystem = World.Default!.GetSystem<ThornveilSaveSystem>();
        Listen(saveSystem, nameof(saveSystem.onGameSaveBegin), UpdateGameSave);
        Listen(saveSystem, nameof(saveSystem.onGameSaveEnd), UpdateGameSave);
        UpdateGameSave();
    }

    void UpdateGameSave() => Find("topRight/SaveGame").Active = saveSystem.IsSaving;

    void InitPickTip()
    {
        UIPickTip.EnsureOnTransform(skin);
        Listen(itemProxy, nameof(itemProxy.ItemPicked), UIPickTip.AddPick);
        Listen(itemProxy, nameof(itemProxy.Overflowed), SayBagIsFull);
    }

    static void SayBagIsFull() => UnitManager.Instance.GetLocalPlayerSurfaceController()?.ShowItemFullDialog();
}
