using Engine.Interface;

namespace Thornveil;

// What the hands hold and which mode they work in, and the keys that are meant for the HUD.
public sealed partial class SceneMain
{
    InputManager input = null!;
    NormalUIItem attackSelectItem = null!, itemSelectItem = null!;

    void InitControls()
    {
        attackSelectItem = new(Find("hands/attack"));
        itemSelectItem = new(Find("hands/item"));

        input = InputManager.Instance!;
        input.onDigTileModeChange += UpdateDigModeIcon;
        input.onBuildModeChange += UpdateBuildModeIcon;
        input.onToggleBag += SwitchInventory;
        input.onToggleSettings += SwitchSettings;
        UpdateDigModeIcon(input.DigTileMode);
        UpdateBuildModeIcon(input.BuildMode);
    }

    void DisposeControls()
    {
        input.onDigTileModeChange -= UpdateDigModeIcon;
        input.onBuildModeChange -= UpdateBuildModeIcon;
        input.onToggleBag -= SwitchInventory;
        input.onToggleSettings -= SwitchSettings;
        attackSelectItem.Dispose();
        itemSelectItem.Dispose();
    }

    void UpdateItemSelectItemUI()
    {
        itemSelectItem.Item = itemProxy.ItemSelectItem;
        Find<Label>("hands/item/nameT").Text = itemSelectItem.Item is { IsEmpty: false } item ? item.GetDisplayName() : "";
    }

    void UpdateDigModeIcon(bool digsTiles) =>
        ShowMode("[CLK]digMode", digsTiles ? "icon_3" : "icon_4", digsTiles ? "挖方块" : "拆墙", isLit: !digsTiles);

    void UpdateBuildModeIcon(bool builds) =>
        ShowMode("[CLK]buildMode", builds ? "icon_26" : "icon_25", builds ? "建造中" : "建造", isLit: builds);

    /// <param name="isLit">The mode is not the everyday one, and the player should not forget that.</param>
    void ShowMode(string button, string icon, string word, bool isLit)
    {
        Find<Image>($"hands/{button}/modeIcon").SetSpriteWithAtlas(ResourcePaths.UI1Atlas, icon);
        Find<Label>($"hands/{button}/word").Text = word;
        Find($"hands/{button}/lit").Active = isLit;
    }
}
