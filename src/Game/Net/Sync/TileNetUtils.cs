namespace Thornveil.Network;

public static partial class DoorShapeNetUtil
{
    public static void ReportDoorShapeChange(Cell door, byte newShape) =>
        NetGameManager.Instance?.Report(new TileReport.DoorShape((short)door.I, (short)door.J, door.Type, newShape));
}

public static partial class TileFurnitureInteractionNetUtil
{
    public const byte EventId_Start = 0, EventId_Stop = 1;

    public static void ReportInteractionEvent(Cell tile, byte eventId) =>
        NetGameManager.Instance?.Report(new TileReport.FurnitureUse((short)tile.I, (short)tile.J, tile.Type, eventId));

    /// <summary>Of all seats only the bath and the toilet show that somebody uses them, be it this player or another.</summary>
    public static void ApplyFurnitureVisual(Cell tile, bool interacting)
    {
        if (tile is { Type: TileTypeConst.LargeDecoration, State: TileStateConst.Bathtub or TileStateConst.Toilet })
            TileManager.Instance.ViewOf(tile)?.ShowInUse(interacting);
    }
}
