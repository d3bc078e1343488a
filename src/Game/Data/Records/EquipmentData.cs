namespace Thornveil;

/// <summary>What an item does when it is worn or wielded; the id is that of the item.</summary>
public sealed record EquipmentData : ITableRecord<EquipmentData>
{
    /// <summary>The one weapon with a rule and a look of its own: it heals whoever swings it.</summary>
    public const int LifeBranchId = 50000023;

    public int Id { get; init; }
    public string PrefabUrl { get; init; } = "";
    public string Name { get; init; } = "";

    /// <summary>The slots of the figure that it dresses.</summary>
    public IReadOnlyList<string> SpineSlotPaths { get; init; } = [];

    /// <summary>The picture for each of those slots.</summary>
    public IReadOnlyList<string> SpineImagePaths { get; init; } = [];

    public bool ClipHair { get; init; }

    /// <summary>The set that it belongs to, or 0.</summary>
    public int CoordinateId { get; init; }

    public float Atk { get; init; }
    public float Def { get; init; }
    public float HeatResisting { get; init; }
    public float ColdResistant { get; init; }
    public int WhooshAudio { get; init; }
    public int HitAudio { get; init; }
    public int BulletId { get; init; }
    public float StaffMpCost { get; init; }
    public float DigSpeedMultiplier { get; init; }

    /// <summary>What shoots and takes no mana has a string.</summary>
    public bool IsBow => BulletId > 0 && StaffMpCost == 0;

    public static EquipmentData Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        PrefabUrl = row["prefabUrl"].Text,
        Name = row["name"].Text,
        SpineSlotPaths = row["spineSlotPath"].List(entry => entry.Text),
        SpineImagePaths = row["spineImagePath"].List(entry => entry.Text),
        ClipHair = row["clipHair"].Flag(),
        CoordinateId = row["coordinateId"].Int(),
        Atk = row["atk"].Float(),
        Def = row["def"].Float(),
        HeatResisting = row["heatResisting"].Float(),
        ColdResistant = row["coldResistant"].Float(),
        WhooshAudio = row["whooshAudio"].IntOr(0),
        HitAudio = row["hitAudio"].IntOr(0),
        BulletId = row.Optional("bulletId").IntOr(0),
        StaffMpCost = row.Optional("bulletMpCost", "staffMpCost").FloatOr(0),
        DigSpeedMultiplier = row.Optional("digSpeedMultiplier").FloatOr(1),
    };
}

/// <summary>A set of equipment, and the buffs that last while all of it is worn.</summary>
public sealed record CoordinateData : ITableRecord<CoordinateData>
{
    public int Id { get; init; }
    public IReadOnlyList<int> Coordinates { get; init; } = [];
    public IReadOnlyList<(int BuffId, int Level)> Buffs { get; init; } = [];

    public static CoordinateData Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        Coordinates = row["coordinates"].Ints(),
        Buffs = row["buff"].List(entry => (entry[0].Int(), entry[1].Int())),
    };
}
