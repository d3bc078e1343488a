using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

// The upper right corner: the player's face, health and mana, and what he wears.
public sealed partial class SceneMain
{
    const string Character = "topRight/[CLK]charactorInfo";

    /// <summary>The player's model and the pieces he wears are replaced while the HUD stays, and so are the listeners.</summary>
    readonly Subscriptions ofPlayer = new(), ofWornPieces = new();

    PlayerModel? playerModel;

    void InitCharactorInfo()
    {
        Find($"{Character}/headBg/Mask/Role_0_0").Add<PlayerPortrait>();
        Own(ofPlayer);
        Own(ofWornPieces);
    }

    void FollowPlayerModel(PlayerModel? current)
    {
        if (current is null || current == playerModel) return;
        playerModel = current;
        ofPlayer.Dispose();
        ofPlayer.Listen(current, nameof(current.ValueChangeEvent), OnPlayerModelValueChange);
        UpdateHpUI();
        UpdateMpUI();
        UpdateEquipmentUI();
    }

    void OnPlayerModelValueChange(object? model, ValueChangeEventArgs change)
    {
        switch (change.key)
        {
            case "hp" or "hpMax": UpdateHpUI(); break;
            case "mp" or "mpMax": UpdateMpUI(); break;
            case "weapon" or "hat" or "cloth" or "shoes" or "accessory": UpdateEquipmentUI(); break;
        }
    }

    void OnWornPieceValueChange(object? piece, ValueChangeEventArgs change) => UpdateEquipmentUI();

    void UpdateHpUI()
    {
        ShowBar(Find($"{Character}/hpBar"), "hpT", "hpSlider", playerModel!.HP, playerModel.HPMax);
        ShowBar(Find(BuilderHpBar), "hpT", "hpSlider", playerModel.HP, playerModel.HPMax);
    }

    void UpdateMpUI() => ShowBar(Find($"{Character}/mpBar"), "mpT", "mpSlider", playerModel!.MP, playerModel.MPMax);

    void ShowBar(SceneObject bar, string label, string slider, float value, float most)
    {
        bar.Find(label)!.Get<Label>()!.Write($"{(int)Math.Max(0, value)}/{(int)most}");
        bar.Find(slider)!.Get<Image>()!.FillAmount = most > 0 ? value / most : 0;
    }

    void UpdateEquipmentUI()
    {
        ofWornPieces.Dispose();
        foreach (var (index, icon) in Find($"{Character}/equipmentGrid").Children.Index())
        {
            var piece = playerModel![(EquipmentIndex)index];
            icon.Active = piece is { IsEmpty: false };
            if (piece is not { IsEmpty: false }) continue;

            ofWornPieces.Listen(piece, nameof(piece.ValueChangeEvent), OnWornPieceValueChange);
            icon.Get<Image>()!.SetSpriteWithAtlas(AtlasName.Item, piece.GetUIIconName());
            icon.Find("valueT")!.Get<Label>()!.Text = NormalUIItem.Percentage(piece);
        }
        UpdateAttackSelectItemUI();
    }
}
