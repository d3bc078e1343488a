using Engine.Input;
using Engine.Interface;
using Engine.Scene;
using Engine.Time;

namespace Thornveil.MapEditor;

/// <summary>
/// One entry of the palette. A click chooses it; a long press, or the mouse at rest, says what it is. Drags are left to the
/// list, which scrolls.
/// </summary>
sealed class MapEditorPaletteButton(EditorPaletteItem entry, MapEditorTools tools) : Behaviour, IPressHandler, IHoverHandler
{
    const float LongPressSeconds = 0.4f, UnsupportedAlpha = 0.45f;

    SceneObject selectedMark = null!;
    double tipTime = double.PositiveInfinity;
    bool isPressed, suppressClick;

    public static void HideTip() => Facade.Instance.ViewCore.HideView(nameof(PanelItemInfo));

    public void OnPointerEnter(PointerEvent pointer) => WaitForTip();

    public void OnPointerExit(PointerEvent pointer)
    {
        OnPointerUp(pointer);
        HideTip();
    }

    public void OnPointerDown(PointerEvent pointer)
    {
        isPressed = true;
        suppressClick = false;
        WaitForTip();
    }

    public void OnPointerUp(PointerEvent pointer)
    {
        isPressed = false;
        tipTime = double.PositiveInfinity;
    }

    protected override void OnCreate()
    {
        selectedMark = Object.Find("Selected")!;
        var icon = Object.Find("Icon")!.Get<Image>()!;
        icon.Sprite = MapEditorPalette.IconNamed(entry.IconName);
        icon.Color = Color.White.WithAlpha(entry.IsSupported ? 1 : UnsupportedAlpha);
        if (icon.Sprite is null) Object.Find("Text")!.Get<Label>()!.Text = entry.Name;

        var button = Object.Get<Button>()!;
        button.Interactable = entry.IsSupported;
        button.Clicked += Choose;
    }

    protected override void OnUpdate()
    {
        selectedMark.Active = tools.Holds(entry);
        if (Clock.UnscaledElapsed < tipTime) return;
        tipTime = double.PositiveInfinity;
        suppressClick = isPressed;
        if (isPressed || Touches.All.IsEmpty) ShowTip();
    }

    void WaitForTip() => tipTime = Clock.UnscaledElapsed + LongPressSeconds;

    void Choose()
    {
        if (suppressClick) return;
        HideTip();
        tools.Interrupt();
        tools.SelectPaletteItem(entry);
    }

    void ShowTip()
    {
        if (entry.Kind == EditorPlacementKind.CreatureEntity)
            new ItemInfoArgs(Object, new PanelItemInfo.CustomDisplay(entry.Name, "生物", entry.IconName, "地图编辑器可放置的生物。")).Show();
        else if (entry.Kind != EditorPlacementKind.Marker && ConfigSafe.TryGetValidItem(entry.Id, out _))
            new ItemInfoArgs(Object, ItemProxy.CreateItem(entry.Id, 1)).Show();
        else if (isPressed) TipsManager.GetInstance().AddTips(entry.Name);
    }
}
