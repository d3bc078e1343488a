using static Thornveil.Network.TileFurnitureInteractionNetUtil;

namespace Thornveil.Network;

/// <summary>Lids, baths and tables look in use to everybody while somebody uses them, and no longer.</summary>
public sealed class ThingsInUse : RoomSubject
{
    /// <summary>On the host. A tile looks in use for as long as it is in here, be it by one player or by several.</summary>
    readonly HashSet<(uint Player, Cell Tile)> uses = [];

    protected internal override void Begin()
    {
        OnReport<TileReport.FurnitureUse>(use =>
        {
            var told = new C2H_TileEvent(use.I, use.J, use.TileType, use.EventId);
            if (IsHost) Note(Room.Manager.LocalUnitId, told);
            else Room.SendToHost(told);
        });
        FromGuest<C2H_TileEvent>((guest, use) => Note(guest.UnitId, use));
        FromHost<H2R_TileEvent>(use => Show(use.Event));
    }

    /// <summary>Others may have left while his line was down, or believe that he has. The host says what is in use.</summary>
    protected internal override void OnResync()
    {
        foreach (var entity in Entities.Query().All<TileInUseComponent>().ToList())
            Tiles.SetInUse(Tiles.Grid[entity], isInUse: false);

        if (!Entities.TryGet(Units.GetLocalPlayer(), out InteractivingComponent seat)) return;
        ApplyFurnitureVisualByTileState(Tiles.Grid[seat.tileEntity], interacting: true);
        ReportInteractionEvent(Tiles.Grid[seat.tileEntity], EventId_Start);
    }

    protected internal override void OnGuestReady(Guest guest)
    {
        foreach (var entity in Entities.Query().All<TileInUseComponent>())
        {
            var tile = Tiles.Grid[entity];
            Room.SendTo(guest, new H2R_TileEvent(new((short)tile.I, (short)tile.J, tile.Type, EventId_Start)));
        }
    }

    /// <summary>The bath would run on without him.</summary>
    protected internal override void OnGuestAway(Guest guest) => End(use => use.Player == guest.UnitId);

    /// <summary>Whoever had a chest open when it was dug does not use the next one in its place.</summary>
    protected internal override void OnFrame() => uses.RemoveWhere(use => !use.Tile.Has<TileInUseComponent>());

    /// <summary>Nobody uses two chests, or two seats, at a time. That he has left the first may be told last, or never.</summary>
    void Note(uint player, C2H_TileEvent told)
    {
        var tile = Tiles.Grid[told.I, told.J].Root;
        if (tile.Type != told.TileType) return;

        if (told.EventId != EventId_Start) uses.Remove((player, tile));
        else if (uses.Add((player, tile)))
            End(use => use.Player == player && use.Tile.Type == tile.Type && use.Tile != tile);
        ShowToAll(tile);
    }

    void End(Predicate<(uint Player, Cell Tile)> isOver)
    {
        foreach (var use in uses)
            if (isOver(use) && uses.Remove(use)) ShowToAll(use.Tile);
    }

    void ShowToAll(Cell tile)
    {
        byte eventId = uses.Any(use => use.Tile == tile) ? EventId_Start : EventId_Stop;
        var use = new C2H_TileEvent((short)tile.I, (short)tile.J, tile.Type, eventId);
        Show(use);
        Room.SendToRoom(new H2R_TileEvent(use));
    }

    static void Show(C2H_TileEvent use) =>
        ApplyTileEventByNet(use.I, use.J, use.TileType, use.EventId);
}
