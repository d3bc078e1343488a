namespace Thornveil.Network;

/// <summary>Something the local player did to a tile, which the others in a room must hear of.</summary>
public abstract record TileReport(short I, short J) : RoomReport
{
    /// <summary>From a guest a wish, from the host a fact. The id is that of a tile or of a wall.</summary>
    public sealed record Placed(short I, short J, int ItemId) : TileReport(I, J);

    /// <inheritdoc cref="Placed"/>
    public sealed record Dug(short I, short J, int ItemId) : TileReport(I, J);

    public sealed record ExtraData(short I, short J, short TileType, byte[] Bytes) : TileReport(I, J);

    public sealed record DoorShape(short I, short J, short TileType, byte Shape) : TileReport(I, J);

    public sealed record FurnitureUse(short I, short J, short TileType, byte EventId) : TileReport(I, J);

    public sealed record SpawnPoint(short I, short J) : TileReport(I, J);
}
