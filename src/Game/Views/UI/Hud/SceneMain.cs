using Engine.Hosting;
using ThornveilPlayerSystem;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>
/// The HUD: the scene that lies over a world while it is played. Only what can be seen of it catches pointers; all other
/// presses are the world's. This file: its life.
/// </summary>
public sealed partial class SceneMain : ViewBase
{
    ItemProxy itemProxy = null!;
    ThornveilSaveSystem saveSystem = null!;
    ChatConsole console = null!;

    protected override void OnInitDone()
    {
        itemProxy = ItemProxy.Instance;
        input = InputManager.Instance!;
        builder = World.Default!.GetSystem<BuildHandleSystem>();
        caster = World.Default!.GetSystem<MagicHandleSystem>();
        fighter = World.Default!.GetSystem<PlayerControllerSystem>();
        Listen(input, nameof(input.ActionPressed), OnActionPressed);
        AddObserver(NotifName.HIDE_ALL_PANEL, _ => CloseWorldPanels());

        InitDebugPanels();
        InitInventroy();
        InitItemDrag();
        InitInventorySwipe();
        InitControls();
        InitJoyStick();
        InitPointerEvent();
        InitInteractiveScrollView();
        InitCharactorInfo();
        InitGameSave();
        InitPickTip();
        InitQuestTask();
        InitGuide();
        console = Find("bottomCenter").Add<ChatConsole>();
        Find("topRight/[CLK]help").Active = WebPage.Community.Address() != "";
        InitLayout();
    }

    protected override void OnAppearStart()
    {
        UpdateInventory();
        UpdateQuestTask();
        RefreshHudRewardHints();
        StartGuide();
    }

    protected override void OnLateUpdate()
    {
        if (state is not (VState.appearing or VState.appeared)) return;

        // The HUD outlasts a change of world, the player's model does not.
        FollowPlayerModel(World.Default!.GetSystem<PlayerDataSystem>().PlayerModel);
        FollowDevice();
        MakeWayForDrawers();
        FollowGuide();
        FollowToldItem();
        FollowCasting();
        TickWorldViewZoom();
        PauseWhileAway();
    }

    /// <summary>Whoever puts the window away finds the world as he has left it. A room goes on without him.</summary>
    void PauseWhileAway()
    {
        bool isRunning = World.Default!.GetSystem<SimulationGroup>().Enabled && !WorldEntryWarmupGate.Active;
        if (App.IsPaused && isRunning && GameplayPause.IsSolo) ShowSettings();
    }

    /// <summary>What must outlast it, such as the settings and questions, lies in a higher layer.</summary>
    static void CloseWorldPanels()
    {
        foreach (var panel in Views!.GetPanelViews_Active())
        {
            bool isOpen = panel.state < VState.disappearing;
            if (isOpen && panel.attri is { isUI: false, layerIndex: <= ViewLayers.LayerPanel1 }) panel.HideSelf();
        }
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
        UIChatBubbleManager.EnsureOnTransform(skin);
        Listen(itemProxy, nameof(itemProxy.ItemPicked), UIPickTip.AddPick);
        Listen(itemProxy, nameof(itemProxy.Overflowed), SayBagIsFull);
    }

    static void SayBagIsFull() => UnitManager.Instance.GetLocalPlayerSurfaceController()?.ShowItemFullDialog();
}
