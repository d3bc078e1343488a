using Engine.Interface;
using ThornveilPlayerSystem;

namespace Thornveil;

// What the hands hold and which mode they work in. Each is shown twice: for keys and mouse, and for fingers.
public sealed partial class SceneMain
{
    InputManager input = null!;
    BuildHandleSystem builder = null!;
    NormalUIItem attackSelectItem = null!, itemSelectItem = null!;
    NormalUIItem attackStickItem = null!, itemStickItem = null!, tileStickItem = null!;

    /// <summary>A stick that holds nothing shows the sign of its work instead.</summary>
    static void ShowOnStick(NormalUIItem slot, ItemModel? item)
    {
        slot.Item = item;
        slot.ItemGameObject.Parent!.Find("bg")?.Active = item is not { IsEmpty: false };
    }

    void InitControls()
    {
        attackSelectItem = Own(new NormalUIItem(Find("hands/attack")));
        itemSelectItem = Own(new NormalUIItem(Find("hands/item")) { NameText = Find<Label>("hands/item/nameT") });
        attackStickItem = OnStick("JoyStickAttack");
        itemStickItem = OnStick("JoyStickItem");
        tileStickItem = OnStick("JoyStickTile");
        Find<Label>("hands/attack/word").Text = GameAction.Dig.Label();

        Listen(builder, nameof(builder.onContinueModeChange), UpdateContinueModeIcon);
        Listen(input, nameof(input.onDigTileModeChange), UpdateDigModeIcon);
        Listen(input, nameof(input.onBuildModeChange), UpdateBuildModeIcon);
        UpdateContinueModeIcon(builder.ContinueMode);
        UpdateDigModeIcon(input.DigTileMode);
        UpdateBuildModeIcon(input.BuildMode);

        NormalUIItem OnStick(string stick)
        {
            var slot = Find($"bottomRight/{stick}/SelectItem").Children[0];
            slot.Get<Graphic>()!.TakesPointers = false;
            return Own(new NormalUIItem(slot));
        }
    }

    void UpdateAttackSelectItemUI()
    {
        attackSelectItem.Item = playerModel!.Weapon;
        ShowOnStick(attackStickItem, playerModel.Weapon);
    }

    void UpdateItemSelectItemUI()
    {
        itemSelectItem.Item = itemProxy.ItemSelectItem;
        NameItemButton();
        ShowOnStick(itemStickItem, itemProxy.ItemSelectItem);
        ShowOnStick(tileStickItem, itemProxy.TileSelectItem);
    }

    void UpdateDigModeIcon(bool digsTiles)
    {
        string icon = digsTiles ? "icon_3" : "icon_4";
        ShowMode("[CLK]digMode", "bottomLeft", icon, digsTiles ? "挖方块" : "拆墙", isLit: !digsTiles);
        Find<Image>("bottomRight/JoyStickTile/SelectItem/bg").SetSpriteWithAtlas(AtlasName.UI1, icon);
    }

    /// <summary>While he builds, the left button neither digs nor strikes: its signs make way for the builder's tools.</summary>
    void UpdateBuildModeIcon(bool builds)
    {
        ShowMode("[CLK]buildMode", "bottomLeft", builds ? "icon_26" : "icon_25", builds ? "建造中" : "建造", isLit: builds);
        Find("hands/[CLK]digMode").Active = Find("hands/attack").Active = !builds;
        Find("hands/[CLK]revoke").Active = Find("hands/[CLK]continueBuildMode").Active = builds;
        NameItemButton();
    }

    /// <summary>A builder places with the left button; everything else that he selects waits for the right one.</summary>
    void NameItemButton()
    {
        bool isPlaced = input.BuildMode && itemProxy.ItemSelectItem is { } item && ConfigManager.IsPlaceItem(item.ItemId);
        Find<Label>("hands/item/word").Text = (isPlaced ? GameAction.Dig : GameAction.Use).Label();
    }

    void UpdateContinueModeIcon(bool paints) =>
        ShowMode("[CLK]continueBuildMode", "rightCenter/BuildTools", paints ? "icon_23" : "icon_22",
            paints ? "连续放" : "单个放", isLit: paints);

    /// <param name="fingerGroup">Where the button's twin for fingers stands.</param>
    /// <param name="isLit">The mode is not the everyday one, and the player should not forget that.</param>
    void ShowMode(string button, string fingerGroup, string icon, string word, bool isLit)
    {
        Find<Image>($"{fingerGroup}/{button}/modeIcon").SetSpriteWithAtlas(AtlasName.UI1, icon);
        Find<Image>($"hands/{button}/modeIcon").SetSpriteWithAtlas(AtlasName.UI1, icon);
        Find<Label>($"hands/{button}/word").Text = word;
        Find($"{fingerGroup}/{button}/lit").Active = isLit;
        Find($"hands/{button}/lit").Active = isLit;
    }
}
