using Engine.Interface;
using ThornveilPlayerSystem;

namespace Thornveil;

// What the hands hold and which mode they work in, and the keys that are meant for the HUD.
public sealed partial class SceneMain
{
    InputManager input = null!;
    BuildHandleSystem builder = null!;
    NormalUIItem attackSelectItem = null!, itemSelectItem = null!;

    void InitControls()
    {
        attackSelectItem = Own(new NormalUIItem(Find("hands/attack")));
        itemSelectItem = Own(new NormalUIItem(Find("hands/item")) { NameText = Find<Label>("hands/item/nameT") });

        builder = World.Default!.GetSystem<BuildHandleSystem>();
        Listen(builder, nameof(builder.onContinueModeChange), UpdateContinueModeIcon);
        UpdateContinueModeIcon(builder.ContinueMode);

        input = InputManager.Instance!;
        Listen(input, nameof(input.onDigTileModeChange), UpdateDigModeIcon);
        Listen(input, nameof(input.onBuildModeChange), UpdateBuildModeIcon);
        Listen(input, nameof(input.ActionPressed), OnActionPressed);
        ShowKeys();
        UpdateDigModeIcon(input.DigTileMode);
        UpdateBuildModeIcon(input.BuildMode);
    }

    void OnActionPressed(GameAction action)
    {
        switch (action)
        {
            case GameAction.Bag: SwitchInventory(); break;
        }
    }

    void ShowKeys()
    {
        Find<Label>("hands/[CLK]digMode/key").Text = GameAction.DigMode.Label();
        Find<Label>("hands/[CLK]buildMode/key").Text = GameAction.BuildMode.Label();
        Find<Label>("hands/attack/word").Text = GameAction.Dig.Label();
        Find<Label>("hands/item/key").Text = GameAction.NextItem.Label();
    }

    void UpdateItemSelectItemUI() => itemSelectItem.Item = itemProxy.ItemSelectItem;

    void UpdateDigModeIcon(bool digsTiles) =>
        ShowMode("[CLK]digMode", digsTiles ? "icon_3" : "icon_4", digsTiles ? "挖方块" : "拆墙", isLit: !digsTiles);

    /// <summary>While he builds, the left button neither digs nor strikes: its signs make way for the builder's tools.</summary>
    void UpdateBuildModeIcon(bool builds)
    {
        ShowMode("[CLK]buildMode", builds ? "icon_26" : "icon_25", builds ? "建造中" : "建造", isLit: builds);
        Find("hands/[CLK]digMode").Active = Find("hands/attack").Active = !builds;
        Find("hands/[CLK]revoke").Active = Find("hands/[CLK]continueBuildMode").Active = builds;
        Find<Label>("hands/item/word").Text = (builds ? GameAction.Dig : GameAction.Use).Label();
    }

    void UpdateContinueModeIcon(bool paints) =>
        ShowMode("[CLK]continueBuildMode", paints ? "icon_23" : "icon_22", paints ? "连续放" : "单个放", isLit: paints);

    /// <param name="isLit">The mode is not the everyday one, and the player should not forget that.</param>
    void ShowMode(string button, string icon, string word, bool isLit)
    {
        Find<Image>($"hands/{button}/modeIcon").SetSpriteWithAtlas(ResourcePaths.UI1Atlas, icon);
        Find<Label>($"hands/{button}/word").Text = word;
        Find($"hands/{button}/lit").Active = isLit;
    }
}
