namespace Thornveil;

/// <summary>One kind of tile: a type in one of its states.</summary>
public sealed record TileData : ITableRecord<TileData>
{
    public enum TilePlaceType : byte { Any, OverTile, UnderTile, AdHereTile, WallDecorate, OverMud, OverSand, Vine, Waterweed }

    public short Type { get; init; }
    public byte State { get; init; }
    public string Name { get; init; } = "";

    public bool IsPlacement { get; init; }

    /// <summary>Its picture joins those of its neighbours.</summary>
    public bool Link { get; init; }

    /// <summary>Units pass it from below.</summary>
    public bool IsPlatform { get; init; }

    /// <summary>It fills its cell: no liquid enters, and it cannot be placed on a unit.</summary>
    public bool IsFullBlock { get; init; }

    /// <summary>It covers several cells; see <see cref="OccupationData"/>.</summary>
    public bool IsCrossTile { get; init; }

    public bool HaveEcsObject { get; init; }
    public bool HaveGameObject { get; init; }

    /// <summary>It falls when the cell below cannot hold it.</summary>
    public bool CanDrop { get; init; }

    public bool VariousShapes { get; init; }
    public bool CanInteractive { get; init; }
    public bool Transparent { get; init; }

    /// <summary>No rule reads it: <see cref="PlaceType"/> alone says what holds a tile.</summary>
    public bool BreakWhenCantPlace { get; init; }

    /// <summary>Other tiles may hang from it or stand on it.</summary>
    public bool Bearing { get; init; }

    /// <summary>It spills what it stores when it is dug.</summary>
    public bool DropExtra { get; init; }

    public float Intransparency { get; init; }
    public float DigTime { get; init; }
    public TilePlaceType PlaceType { get; init; }

    public int DestroyAudio { get; init; }
    public int DigAudio { get; init; }
    public int PlaceAudio { get; init; }
    public int InteractiveAudio { get; init; }
    public int FootStepAudio { get; init; }
    public int FootStepHeavyAudio { get; init; }

    public Vector2 ColliderSize { get; init; }
    public Vector2 ColliderOffset { get; init; }

    /// <summary>Seconds between timed updates; negative for none.</summary>
    public float UpdateInterval { get; init; }

    public TileUpdateInfo UpdateInfo { get; init; }

    /// <summary>Null for a tile of one cell.</summary>
    public Occupation? OccupationData { get; init; }

    public IReadOnlyList<ItemDrop> DropItems { get; init; } = [];
    public IReadOnlyList<RandomItemDrop> DropRandomItems { get; init; } = [];

    public int Id => ConfigManager.GetTileIdByTypeAndState(Type, State);

    /// <summary>The table says "never" with a time that nobody would wait, as for the fortress gate.</summary>
    public bool IsIndestructible => DigTime >= 9999;

    public bool DoUpdate => UpdateInterval >= 0;
    public bool GenFruits => UpdateInfo.Type == TileUpdateType.Fruit;

    public static TileData Parse(TableRow row) => new()
    {
        Type = row["type"].Short(),
        State = row["state"].Byte(),
        Name = row["name"].Text,
        IsPlacement = row["isPlacement"].Flag(),
        Link = row["link"].Flag(),
        IsPlatform = row["isPlatform"].Flag(),
        IsFullBlock = row["isFullBlock"].Flag(),
        IsCrossTile = row["crossTile"].Flag(),
        HaveEcsObject = row["haveEcsObject"].Flag(),
        HaveGameObject = row["haveGameObject"].Flag(),
        CanDrop = row["canDrop"].Flag(),
        VariousShapes = row["variousShapes"].Flag(),
        CanInteractive = row["canInteractive"].Flag(),
        Transparent = row["transparent"].Flag(),
        BreakWhenCantPlace = row["breakWhenCantPlace"].Flag(),
        Bearing = row["bearing"].Flag(),
        DropExtra = row["dropExtra"].Flag(),
        Intransparency = row["intransparency"].Float(),
        DigTime = row["digTime"].Float(),
        PlaceType = row["placeType"].Enum<TilePlaceType>(),
        DestroyAudio = row["destroyAudio"].IntOr(0),
        DigAudio = row["digAudio"].IntOr(0),
        PlaceAudio = row["placeAudio"].IntOr(0),
        InteractiveAudio = row["interactiveAudio"].IntOr(0),
        FootStepAudio = row["footStepAudio"].IntOr(0),
        FootStepHeavyAudio = row["footStepHeavyAudio"].IntOr(0),
        ColliderSize = row["colliderSize"].Pair(),
        ColliderOffset = row["colliderOffset"].Pair(),
        UpdateInterval = row["updateInterval"].Float(),
        UpdateInfo = row["updateInterval"].Float() >= 0 ? TileUpdateInfo.Parse(row["updateInfo"]) : default,
        OccupationData = row["crossTile"].Flag() ? Occupation.Parse(row.Optional("occupation")) : null,
        DropItems = row["dropItem"].List(ItemDrop.Parse),
        DropRandomItems = row["dropRandomItem"].List(RandomItemDrop.Parse),
    };
}
