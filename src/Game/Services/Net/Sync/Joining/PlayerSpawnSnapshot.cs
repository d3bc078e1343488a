using ThornveilPlayerSystem;
using static Thornveil.ItemData;
using static Thornveil.Network.Sanitizer;

namespace Thornveil.Network;

/// <summary>What another game needs to make a player: his health, his looks and what he wears.</summary>
public static class PlayerSpawnSnapshot
{
    public static PlayerBlob Of(C2H_PlayerInfo info)
    {
        var look = new PlayerAppearanceComponent(
            (GenderType)info.Gender, (HairColorType)info.HairColor, (HairstyleType)info.Hairstyle, (EyeColorType)info.EyeColor);
        return Possible(new(info.RoleId, info.Hp, info.Mp, look)
        {
            Weapon = new(info.Weapon, Count: 0),
            Hat = new(info.Hat, Count: 0),
            Cloth = new(info.Cloth, Count: 0),
            Shoes = new(info.Shoes, Count: 0),
            Accessory = new(info.Accessory, Count: 0),
        });
    }

    /// <summary>A look that does not exist becomes the first that does, and unknown gear is taken off.</summary>
    public static PlayerBlob Possible(PlayerBlob told)
    {
        var (gender, hairColor, hairstyle, eyeColor) = told.Look;
        var look = new PlayerAppearanceComponent(Known(gender), Known(hairColor), Known(hairstyle), Known(eyeColor));
        return new(told.Id, Math.Max(0, told.Hp), Math.Max(0, told.Mp), look)
        {
            Weapon = Real(told.Weapon),
            Hat = Real(told.Hat),
            Cloth = Real(told.Cloth),
            Shoes = Real(told.Shoes),
            Accessory = Real(told.Accessory),
        };

        static PlayerBlob.Worn Real(PlayerBlob.Worn piece) =>
            ConfigManager.Instance.EquipmentDataMap.ContainsKey(piece.ItemId) ? piece : default;
    }

    public static PlayerBlob Of(EntityManager entities, Entity player)
    {
        var life = entities.Get<PlayerInfomationComponent>(player);
        var look = entities.GetOrDefault<PlayerAppearanceComponent>(player);
        return new(entities.Get<PlayerUnitComponent>(player).id, life.hp, life.mp, look)
        {
            Weapon = Worn(ItemTagType.Weapon),
            Hat = Worn(ItemTagType.Hat),
            Cloth = Worn(ItemTagType.Cloth),
            Shoes = Worn(ItemTagType.Shoes),
            Accessory = Worn(ItemTagType.Accessory),
        };

        PlayerBlob.Worn Worn(ItemTagType slot) => new(EquipmentSlot.Of(slot)!.Shown(entities, player), Count: 0);
    }
}
