using Engine.Input;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

// What the buttons and the keys of the HUD do.
public sealed partial class SceneMain
{
    const string MiniMap = "topCenter/grid/[CLK]miniMap";

    /// <summary>The panels that a key opens, and closes again.</summary>
    static readonly Dictionary<GameAction, string> PanelsByKey = new()
    {
        [GameAction.Crafting] = nameof(PanelCrafting),
        [GameAction.Magic] = nameof(PanelMagic),
        [GameAction.Map] = nameof(PanelMiniMap),
        [GameAction.Quests] = nameof(PanelQuestTask),
    };

    /// <summary>They cover the bag, and each other.</summary>
    static readonly string[] CoveringPanels = [.. PanelsByKey.Values, nameof(PanelAchievement), nameof(PanelEncyclopedia)];

    public bool MiniMapIsOpen { get => Find(MiniMap).Active; set => Find(MiniMap).Active = value; }

    protected override void OnCLK(SceneObject target)
    {
        switch (target.Name)
        {
            case "[CLK]crafting": Open(GameAction.Crafting); break;
            case "[CLK]magic": Open(GameAction.Magic); break;
            case "[CLK]miniMap": Open(GameAction.Map); break;
            case "[CLK]task": Open(GameAction.Quests); break;
            case "[CLK]achievement": ShowView(nameof(PanelAchievement)); break;
            case "[CLK]collection": ShowView(nameof(PanelEncyclopedia)); break;
            case "[CLK]charactorInfo" when IsOpen(nameof(PanelHeadDetails)): HideView(nameof(PanelHeadDetails)); break;
            case "[CLK]charactorInfo": ShowView(nameof(PanelHeadDetails)); break;
            case "[CLK]gameSetting": ShowSettings(); break;
            case "[CLK]help": WebPage.Community.Open(); break;
            case "[CLK]miniMapSwitch": MiniMapIsOpen = !MiniMapIsOpen; break;
            case "[CLK]chat": console.Switch(); break;
            case "[CLK]sendMessage": console.Submit(); break;
            case "[CLK]InventorySwitch": SwitchInventory(); break;
            case "[CLK]HideAllPanel": TilePanels.CloseAll(); break;
            case "[CLK]Sort": itemProxy.SortItemList(); break;
            case "[CLK]digMode": input.DigTileMode = !input.DigTileMode; break;
            case "[CLK]buildMode": input.BuildMode = !input.BuildMode; break;
            case "[CLK]continueBuildMode": builder.SwitchContinueMode(); break;
            case "[CLK]revoke": builder.Revoke(); break;
            case "[CLK]interactive": nearby.UseSelected(); break;
            case "[CLK]shape": ChangeSelectedShape(); break;
            case "[CLK]mountBtn": input.TryMountThisFrame = true; break;
            case GuideButton: GuideStep.Complete(Guide.MainStep); break;
            default: OnDebugCLK(target.Name); break;
        }
    }

    protected internal override void OnEscape()
    {
        if (console.IsOpen || TextInput.WasActive) console.Close();
        else if (InventoryIsOpen && draggedSlot is null) HideInventory();
        else ShowSettings();
    }

    void OnActionPressed(GameAction action)
    {
        if (InputManager.IsGameplayInputLocked || GetView<PanelGameSettings>() is not null) return;
        if (action is GameAction.ZoomIn or GameAction.ZoomOut) GuideStep.Complete(GuideStep.MAIN_GUIDE_PINCH_ZOOM);
        else if (action == GameAction.Bag) SwitchBag();
        else if (action == GameAction.UseNearby) UseNearbyOrPutAway();
        else if (action == GameAction.Chat && !TextInput.WasActive && IsUncovered(Find("topRight/[CLK]chat"))) console.Open();
        else if (PanelsByKey.TryGetValue(action, out string? panel)) SwitchPanel(action, panel);
    }

    /// <summary>No panel lies over the middle of the node.</summary>
    bool IsUncovered(SceneObject node) =>
        Pointers.NodeAt(node.Box().LocalToScreen(node.Box().Rect.Center)!.Value)?.IsWithin(skin) != false;

    /// <summary>Of these panels one is open at a time.</summary>
    void SwitchPanel(GameAction action, string panel)
    {
        bool wasOpen = IsOpen(panel);
        ClosePanels();
        if (!wasOpen) Open(action);
    }

    /// <summary>A panel that covers the bag makes way for it.</summary>
    void SwitchBag()
    {
        bool wasCovered = CoveringPanels.Any(IsOpen);
        ClosePanels();
        if (wasCovered) ShowInventory();
        else SwitchInventory();
    }

    static bool IsOpen(string panel) => Views!.GetActiveView(panel) is { state: < VState.disappearing };

    static void ClosePanels()
    {
        foreach (string panel in CoveringPanels) Views!.GetActiveView(panel)?.HideSelf();
    }

    void Open(GameAction action)
    {
        CancelActiveInventoryDragWithoutThrow();
        HideInventoryItemInfo();
        if (action == GameAction.Magic && MagicProxy.Instance.itemMagicModelList.Count == 0)
            TipsManager.GetInstance().AddTips("暂未拥有魔法");
        else ShowView(PanelsByKey[action]);
        if (action == GameAction.Crafting) GuideStep.Complete(GuideStep.MAIN_GUIDE_SHOW_CRAFTING_PANEL);
    }

    void ShowSettings()
    {
        CancelActiveInventoryDragWithoutThrow();
        HideInventoryItemInfo();
        ShowView(nameof(PanelGameSettings));
    }
}
