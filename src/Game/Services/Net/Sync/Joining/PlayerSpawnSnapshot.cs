using ThornveilPlayerSystem;
using static Thornveil.ItemData;

namespace Thornveil.Network;

/// <summary>What another game needs to make a player: his health, his looks and what he wears.</summary>
public static class PlayerSpawnSnapshot
{
    /// <summary>A look that does not exist becomes the first that does.</summary>
    public static PlayerBlob Of(C2H_PlayerInfo info)
    {
        var look = new PlayerAppearanceComponent(
            Known((GenderType)info.Gender), Known((HairColorType)info.HairColor), Known((HairstyleType)info.Hairstyle),
            Known((EyeColorType)info.EyeColor));
        return new(info.RoleId, Math.Max(0, info.Hp), Math.Max(0, info.Mp), look)
        {
            Weapon = Fitting(info.Weapon),
            Hat = Fitting(info.Hat),
            Cloth = Fitting(info.Cloth),
            Shoes = Fitting(info.Shoes),
            Accessory = Fitting(info.Accessory),
        };

        static T Known<T>(T value) where T : struct, Enum => Enum.IsDefined(value) ? value : default;
        static PlayerBlob.Worn Fitting(int id) => new(ConfigManager.Instance.EquipmentDataMap.ContainsKey(id) ? id : 0, Count: 0);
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
