namespace ThornveilPlayerSystem;

// From the character's save to the model, and back.
public sealed partial class PlayerDataSystem
{
    long charactorId;

    /// <summary>The choice lasts from world to world.</summary>
    public void SetCurCharactorId(long charactor) => charactorId = charactor;

    public long GetCurCharactorId() => charactorId;

    public void InitLocalPlayerData(RoleInfomation role)
    {
        DisposePlayerModel();

        // He left before he was revived, and must not die a second time for it.
        if (role.hp <= 0) role = role with { hp = role.hpMax, mp = role.mpMax };
        PlayerModel = new()
        {
            id = role.id == 0 ? charactorId : role.id,
            Name = role.characterName ?? "",
            GenderType = role.genderType,
            HairstyleType = RepairedHairstyle(role),
            HairColorType = role.hairColorType,
            EyeColorType = role.eyeColorType,
            HP = role.hp,
            MP = role.mp,
            HPMax = role.hpMax,
            MPMax = role.mpMax,
            Weapon = ItemProxy.CreateItem(role.weapon, role.weaponCount),
            Hat = ItemProxy.CreateItem(role.hat, role.hatCount),
            Cloth = ItemProxy.CreateItem(role.cloth, role.clothCount),
            Shoes = ItemProxy.CreateItem(role.shoes, role.shoesCount),
            Accessory = ItemProxy.CreateItem(role.accessory, role.accessoryCount),
            GoldenCoin = role.money,
        };
    }

    /// <summary>Without the coins, which the account keeps.</summary>
    public RoleInfomation GetRoleInfomation()
    {
        var player = PlayerModel ?? throw new InvalidOperationException("There is no player before a world has been entered.");
        var role = new RoleInfomation
        {
            id = player.id,
            characterName = player.Name,
            genderType = player.GenderType,
            hairColorType = player.HairColorType,
            hairstyleType = player.HairstyleType,
            eyeColorType = player.EyeColorType,
            saveTime = player.SaveTime,
            useTime = player.UseTime,
            hp = player.HP,
            mp = player.MP,
            hpMax = player.HPMax - player.HPMaxFromBuffs,
            mpMax = player.MPMax - player.MPMaxFromBuffs,
        };
        (role.weapon, role.weaponCount) = Piece(player.Weapon);
        (role.hat, role.hatCount) = Piece(player.Hat);
        (role.cloth, role.clothCount) = Piece(player.Cloth);
        (role.shoes, role.shoesCount) = Piece(player.Shoes);
        (role.accessory, role.accessoryCount) = Piece(player.Accessory);
        return role;

        static (int, int) Piece(ItemModel? worn) => (worn?.ItemId ?? 0, worn?.ItemCount ?? 0);
    }

    static HairstyleType RepairedHairstyle(RoleInfomation role)
    {
        var worn = role.hairstyleType.WearableBy(role.genderType);
        if (worn != role.hairstyleType && role.id != 0)
            Debug.LogWarning($"修复存档[{role.characterName}]的发型数据: {(int)role.hairstyleType} -> {(int)worn}");
        return worn;
    }
}
