namespace Thornveil;

/// <summary>A character as his save keeps him. The count of a piece of gear is its durability.</summary>
public record struct RoleInfomation
{
    public long id;
    public string? characterName;
    public GenderType genderType;
    public HairColorType hairColorType;
    public HairstyleType hairstyleType;
    public EyeColorType eyeColorType;
    public int saveTime, useTime;
    public float hp, mp, hpMax, mpMax;
    public int weapon, weaponCount, hat, hatCount, cloth, clothCount, shoes, shoesCount, accessory, accessoryCount;
    public int money;

    /// <summary>With the health and the mana of a new character.</summary>
    public readonly RoleInfomation AsNewborn()
    {
        var newborn = ConfigManager.Instance.PlayerData;
        return this with { hp = newborn.Hp, hpMax = newborn.Hp, mp = newborn.Mp, mpMax = newborn.Mp };
    }
}
