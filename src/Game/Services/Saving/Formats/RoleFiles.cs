namespace Thornveil;

/// <summary>The files of a character.</summary>
static class RoleFiles
{
    const string Nameless = "无名者";

    /// <summary>In bytes; only the name varies. A failing disk, or a stranger, can make a record of any size.</summary>
    const int LongestRecord = 1 << 20;

    /// <summary>Stamped with the present time; the time since the record's last save counts as played.</summary>
    public static byte[] EncodeRole(RoleInfomation role) => BytePackage.Encode(file =>
    {
        int now = DateTimeUtils.DateTimeToTimestampReturnInt(DateTime.UtcNow);
        int played = role.useTime + (role.saveTime == 0 ? 0 : now - role.saveTime);
        int[] looksAndTimes = [(int)role.hairColorType, (int)role.hairstyleType, (int)role.eyeColorType, now, played];
        float[] vitals = [role.hp, role.hpMax, role.mp, role.mpMax];
        int[] gear =
        [
            role.weapon, role.weaponCount, role.hat, role.hatCount, role.cloth, role.clothCount,
            role.shoes, role.shoesCount, role.accessory, role.accessoryCount,
        ];

        file.WriteString(role.characterName);
        file.WriteByte((byte)role.genderType);
        Array.ForEach(looksAndTimes, file.WriteInt);
        Array.ForEach(vitals, file.WriteFloat);
        Array.ForEach(gear, file.WriteInt);
    });

    /// <summary>A damaged record is read as far as it goes; the character stays who he is, with his other files.</summary>
    public static RoleInfomation ReadRole(string folder, long id, out bool isDamaged)
    {
        string path = Path.Combine(folder, SaveConst.playerSavName);
        var file = new BytePackage(ArchiveFile.ReadRequired(path, LongestRecord));
        var role = DecodeRole(file, id);
        isDamaged = file.Failed || file.Remaining > 0;
        if (!isDamaged) return role;

        SaveDamage.Note(path);
        return role with
        {
            characterName = string.IsNullOrEmpty(role.characterName) ? Nameless : role.characterName,
            hairstyleType = role.hairstyleType == default ? HairstyleType.M_1 : role.hairstyleType,
            saveTime = ArchiveFile.LastWrittenIn(folder),
        };
    }

    static RoleInfomation DecodeRole(BytePackage file, long id) => new()
    {
        id = id,
        characterName = file.ReadString(),
        genderType = (GenderType)file.ReadByte(),
        hairColorType = (HairColorType)file.ReadInt(),
        hairstyleType = (HairstyleType)file.ReadInt(),
        eyeColorType = (EyeColorType)file.ReadInt(),
        saveTime = file.ReadInt(),
        useTime = file.ReadInt(),
        hp = file.ReadFloat(),
        hpMax = file.ReadFloat(),
        mp = file.ReadFloat(),
        mpMax = file.ReadFloat(),
        weapon = file.ReadInt(),
        weaponCount = file.ReadInt(),
        hat = file.ReadInt(),
        hatCount = file.ReadInt(),
        cloth = file.ReadInt(),
        clothCount = file.ReadInt(),
        shoes = file.ReadInt(),
        shoesCount = file.ReadInt(),
        accessory = file.ReadInt(),
        accessoryCount = file.ReadInt(),
    };

    /// <summary>The bytes of "task.sav", less a broken last record.</summary>
    public static byte[] WholeQuests(BytePackage file) =>
        [.. file.ReadBytes(file.Remaining - file.Remaining % QuestTaskProxy.RecordSize)];

    public static byte[] EncodeMagic(List<LearnedMagic> learned) => BytePackage.Encode(file =>
    {
        file.WriteShort((short)learned.Count);
        foreach (var magic in learned)
        {
            file.WriteShort((short)magic.Kind);
            file.WriteInt(magic.ItemId);
            file.WriteInt(magic.Charges);
            file.WriteUInt(magic.RechargeTime);
        }
    });

    /// <summary>Of a short file, the entries that are whole.</summary>
    public static IEnumerable<LearnedMagic> DecodeMagic(BytePackage file)
    {
        for (int left = file.ReadShort(); left > 0; left--)
        {
            var magic = new LearnedMagic(file.ReadShort(), file.ReadInt(), file.ReadInt(), file.ReadUInt());
            if (file.Failed) yield break;
            yield return magic;
        }
    }
}
