namespace ThornveilUnitComponent;

/// <summary>A character as he enters a world, in 69 bytes.</summary>
public readonly record struct PlayerBlob(long Id, float Hp, float Mp, PlayerAppearanceComponent Look)
{
    /// <summary>A piece of equipment; both are 0 for an empty slot.</summary>
    public readonly record struct Worn(int ItemId, int Count);

    public Worn Weapon { get; init; }
    public Worn Hat { get; init; }
    public Worn Cloth { get; init; }
    public Worn Shoes { get; init; }
    public Worn Accessory { get; init; }

    public static PlayerBlob Read(InfoBlob info)
    {
        var package = info.Read();
        var id = package.ReadLong();
        var hp = package.ReadFloat();
        var mp = package.ReadFloat();
        var look = new PlayerAppearanceComponent(
            (GenderType)package.ReadByte(),
            (HairColorType)package.ReadInt(),
            (HairstyleType)package.ReadInt(),
            (EyeColorType)package.ReadInt());
        return new(id, hp, mp, look) { Weapon = Next(), Hat = Next(), Cloth = Next(), Shoes = Next(), Accessory = Next() };

        Worn Next() => new(package.ReadInt(), package.ReadInt());
    }

    public InfoBlob Write() => BytePackage.Encode(WriteTo);

    void WriteTo(BytePackage package)
    {
        package.WriteLong(Id);
        package.WriteFloat(Hp);
        package.WriteFloat(Mp);
        package.WriteByte((byte)Look.genderType);
        package.WriteInt((int)Look.hairColorType);
        package.WriteInt((int)Look.hairstyleType.WearableBy(Look.genderType));
        package.WriteInt((int)Look.eyeColorType);
        foreach (var worn in (Worn[])[Weapon, Hat, Cloth, Shoes, Accessory])
        {
            package.WriteInt(worn.ItemId);
            package.WriteInt(worn.Count);
        }
    }
}
