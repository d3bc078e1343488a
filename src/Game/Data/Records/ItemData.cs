namespace Thornveil;

/// <summary>Anything that fits into a bag.</summary>
public sealed record ItemData : ITableRecord<ItemData>
{
    public enum ItemTagType : byte
    {
        Unknow, Tile, Wall, Placement, Sundries, LiquidBucket, Magic, Plant, Alchemical, Food,
        Tool, Weapon, Hat, Cloth, Shoes, Accessory, SpecialEquipment, Potion,
    }

    public int Id { get; init; }
    public string Icon { get; init; } = "";

    /// <summary>The name as the player reads it.</summary>
    public string NameKey { get; init; } = "";

    public string Desc { get; init; } = "";

    /// <summary>Seconds between two uses.</summary>
    public float CD { get; init; }

    /// <summary>The largest stack, the durability of new gear, or the charges of a full magic.</summary>
    public int StackMax { get; init; }

    public ItemTagType Tag { get; init; }

    public bool IsEmpty => Id == 0;
    public bool IsMagic => Tag == ItemTagType.Magic;
    public bool IsEquipment => Tag is >= ItemTagType.Weapon and <= ItemTagType.SpecialEquipment;
    public bool IsConsumable => Tag is ItemTagType.Food or ItemTagType.Potion;

    /// <summary>The count of gear is its durability and that of a magic its charges, so neither stacks.</summary>
    public bool CanStack => !IsMagic && !IsEquipment && StackMax > 1;

    /// <summary>It is used up bit by bit, and mended out of two. A saddle is gear that does not wear.</summary>
    public bool Wears => (IsEquipment || IsMagic) && StackMax > 1;

    public static ItemData Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        Icon = row["icon"].Text,
        NameKey = row["nameKey"].Text,
        Desc = row["desc"].Text,
        CD = row["cd"].Float(),
        StackMax = row["stackMax"].Int(),
        Tag = row["tag"].Enum<ItemTagType>(),
    };
}

/// <summary>A category of items; the id is its <see cref="ItemData.ItemTagType"/>.</summary>
public sealed record TagData : ITableRecord<TagData>
{
    public int Id { get; init; }

    /// <summary>The on-screen stick into which items of this category are selected.</summary>
    public byte JoyStickIndex { get; init; }

    public string Icon { get; init; } = "";
    public string Name { get; init; } = "";

    public static TagData Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        JoyStickIndex = row["joyStickIndex"].Byte(),
        Icon = row["icon"].Text,
        Name = row["name"].Text,
    };
}
