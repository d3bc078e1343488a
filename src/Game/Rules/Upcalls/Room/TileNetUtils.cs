namespace Thornveil.Network;

public static class DoorShapeNetUtil
{
    public static void ReportDoorShapeChange(Cell door, byte newShape) =>
        NetGameManager.Instance?.Report(new TileReport.DoorShape((short)door.I, (short)door.J, door.Type, newShape));

    /// <summary>Another player has opened or closed a door.</summary>
    public static void ApplyDoorShapeByNet(short tileI, short tileJ, short tileType, byte newShape)
    {
        if (TileManager.Current?.Grid[tileI, tileJ] is not { Type: TileTypeConst.Door } door || tileType != door.Type) return;
        if (door.EffectiveShape == newShape) return;
        door.Add(new TileShapeChangeComponent(newShape));
        new TileDoorInteractiveEvent(door).PlayDoorAudio(newShape);
    }
}

public static class TileFurnitureInteractionNetUtil
{
    public const byte EventId_Start = 0, EventId_Stop = 1;

    public static void ReportInteractionEvent(Cell tile, byte eventId) =>
        NetGameManager.Instance?.Report(new TileReport.FurnitureUse((short)tile.I, (short)tile.J, tile.Type, eventId));

    /// <summary>Another player has begun or stopped using a tile.</summary>
    public static void ApplyTileEventByNet(short tileI, short tileJ, short tileType, byte eventId)
    {
        if (TileManager.Current?.Grid[tileI, tileJ] is { } tile && tile.Type == tileType)
            ApplyFurnitureVisualByTileState(tile, interacting: eventId == EventId_Start);
    }

    /// <summary>Makes a tile look in use or free, whoever uses it. Of all seats only the bath and the toilet show it.</summary>
    public static void ApplyFurnitureVisualByTileState(Cell tile, bool interacting)
    {
        bool showsIt = tile.Type is TileTypeConst.Chest or TileTypeConst.AlchemyTable or TileTypeConst.EnchantmentTable
            || tile is { Type: TileTypeConst.LargeDecoration, State: TileStateConst.Bathtub or TileStateConst.Toilet };
        if (showsIt) TileManager.Instance.SetInUse(tile, interacting);
    }
}
