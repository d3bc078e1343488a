namespace Thornveil.Network;

/// <summary>Something the local player did to a tile, which the others in a room must hear of.</summary>
public abstract record TileReport(short I, short J) : RoomReport
{
    /// <summary>A guest's wish. The id is that of a tile, of a wall, or of a vessel to pour or to scoop with.</summary>
    public sealed record Placed(short I, short J, int ItemId) : TileReport(I, J);

    /// <summary>A guest's wish. The id is that of the tile or of the wall that he sees.</summary>
    public sealed record Dug(short I, short J, int ItemId) : TileReport(I, J);

    /// <summary>Magic turns the cell into this tile: a shelter's block, air for a skull, a rune stone asleep.</summary>
    public sealed record ChangedByMagic(short I, short J, int TileId) : TileReport(I, J);

    /// <summary>What a guest gets from this stone, if the host finds that he was the first to read it.</summary>
    public sealed record RuneRead(short I, short J, RuneGift Gift) : TileReport(I, J);

    public sealed record ExtraData(short I, short J, short TileType, byte[] Bytes) : TileReport(I, J);

    public sealed record DoorShape(short I, short J, short TileType, byte Shape) : TileReport(I, J);

    public sealed record FurnitureUse(short I, short J, short TileType, byte EventId) : TileReport(I, J);

    public sealed record SpawnPoint(short I, short J) : TileReport(I, J);
}
