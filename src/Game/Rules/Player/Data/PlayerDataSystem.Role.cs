namespace ThornveilPlayerSystem;

// From the character's save to the model, and back.
public sealed partial class PlayerDataSystem
{
    long charactorId;

    /// <summary>The choice lasts from world to world.</summary>
    public void SetCurCharactorId(long charactor) => charactorId = charactor;

    public long GetCurCharactorId() => charactorId;

    /// <summary>A record without an id is a character who has never been saved: he starts whole and bare.</summary>
    public void InitLocalPlayerData(RoleInfomation role)
    {
        DisposePlayerModel();
        var isNew = role.id == 0;
        var newborn = ConfigManager.Instance.PlayerData;

        // He left before he was revived, and must not die a second time for it.
        if (role.hp <= 0) role = role with { hp = role.hpMax, mp = role.mpMax };
        PlayerModel = new()
        {
            id = isNew ? charactorId : role.id,
            Name = role.characterName ?? "",
            GenderType = role.genderType,
            HairstyleType = RepairedHairstyle(role),
            HairColorType = role.hairColorType,
            EyeColorType = role.eyeColorType,
            HP = isNew ? newborn.Hp : role.hp,
            MP = isNew ? newborn.Mp : role.mp,
            HPMax = isNew && role.hpMax <= 0 ? newborn.Hp : role.hpMax,
            MPMax = isNew && role.mpMax <= 0 ? newborn.Mp : role.mpMax,
            Weapon = Piece(role.weapon, role.weaponCount),
            Hat = Piece(role.hat, role.hatCount),
            Cloth = Piece(role.cloth, role.clothCount),
            Shoes = Piece(role.shoes, role.shoesCount),
            Accessory = Piece(role.accessory, role.accessoryCount),
            GoldenCoin = role.money,
        };

        ItemModel? Piece(int itemId, int durability) => isNew ? null : ItemProxy.CreateItem(itemId, durability);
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
            Log.Warning($"修复存档[{role.characterName}]的发型数据: {(int)role.hairstyleType} -> {(int)worn}");
        return worn;
    }
}
