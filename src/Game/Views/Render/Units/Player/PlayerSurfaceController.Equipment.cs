using Engine.Animation;
using Engine.Scene;
using static Thornveil.PlayerFigure;

namespace Thornveil;

// What is worn and what is in the hands. A row with id 0 is "nothing".
public sealed partial class PlayerSurfaceController
{
    internal const string BareHands = "PF Tree Branch";

    public EquipmentData Hat { get; set => Redress(ref field, value); } = Table<EquipmentData>.None;
    public EquipmentData Cloth { get; set => Redress(ref field, value); } = Table<EquipmentData>.None;
    public EquipmentData Shoes { get; set => Redress(ref field, value); } = Table<EquipmentData>.None;
    public EquipmentData Accessory { get; set => Redress(ref field, value); } = Table<EquipmentData>.None;

    public EquipmentData Weapon
    {
        get;
        set
        {
            if (field.Id == value.Id) return;
            field = value;
            LoadWeapon();
        }
    } = Table<EquipmentData>.None;

    /// <summary>What the back hand is about to eat, drink or throw.</summary>
    public ItemData HoldingItemData
    {
        get;
        set
        {
            if (field.Id == value.Id) return;
            field = value;
            Outfit["Held"] = value.IsEmpty ? null : $"/{AtlasName.Item}/{value.Icon}";
        }
    } = Table<ItemData>.None;

    /// <summary>Nothing is in his hand, not even the branch that stands for no weapon.</summary>
    public bool IsUnarmed
    {
        get;
        set
        {
            field = value;
            ShowWeapon();
        }
    }

    public FXWeapon? FxWeapon { get; private set; }

    /// <summary>Where shots and spells leave the weapon.</summary>
    public SceneObject? WeaponTip => FxWeapon?.tip;

    SceneObject WeaponTransform => field ??= Renderer.AddFollower("Weapon");

    public void Consume(int itemId)
    {
        HoldingItemData = ConfigManager.Instance.GetItemDataByItemId(itemId);
        bool isEaten = ConfigManager.Instance.GetConsumableDataByConsumableId(itemId).Anima == ConsumableData.AnimaType.Eat;
        BackHandAnimation = isEaten ? AnimationType.Eat : AnimationType.Drink;
    }

    void LoadWeapon()
    {
        FxWeapon?.Object.Destroy();
        var template = ItemTemplates.LoadEquipment(ItemData.ItemTagType.Weapon, Weapon.Id == 0 ? BareHands : Weapon.PrefabUrl);
        FxWeapon = template?.Get<FXWeapon>() is null ? null : template.Instantiate(WeaponTransform).Get<FXWeapon>();

        // The figure draws the weapon among its own parts, so that it can pass behind the head.
        FxWeapon?.weapon?.Active = false;
        if (Weapon.Id == EquipmentData.LifeBranchId)
            WeaponTip?.Add(new EffectRenderer { Effect = Effects.Content["Life_Branch"] });
        ShowWeapon();
        if (frontHand == AnimationType.Magic_Spell_Start) SetFrontHandAnimation(frontHand);
    }

    void ShowWeapon()
    {
        bool isInHand = !IsUnarmed && !IsInteracting && LoopAnimation != AnimationType.Die;
        FxWeapon?.Object.Active = isInHand;
        Outfit["Weapon_Front"] = isInHand ? FxWeapon?.pictureInHand : null;
    }
}
