namespace Thornveil.Network;

/// <summary>One rune stone rewards one reader: a guest gets his gift when the host says that it fell asleep for him.</summary>
public sealed class RuneReadings : RoomSubject
{
    /// <summary>On a guest, by the stone's root. If another was quicker, no answer comes.</summary>
    readonly Dictionary<(short I, short J), RuneGift> awaited = [];

    readonly Recent<C2H_TileStateChange> grants = new();

    internal static bool IsReadingOf(Cell cell, int wantedTileId) =>
        cell is { Type: TileTypeConst.Rune, Data.CanInteractive: true, IsChanging: false } && wantedTileId == cell.TileId - 1;

    internal void Grant(Guest guest, C2H_TileStateChange reading)
    {
        TileActivateInteractiveEvent.PutToSleep(Tiles.Grid[reading.I, reading.J].Root);
        grants.Add(guest, reading);
        Room.SendTo(guest, new H2R_TileStateChange([reading]));
    }

    protected internal override void Begin()
    {
        OnReport<TileReport.RuneRead>(reading => awaited[(reading.I, reading.J)] = reading.Gift);
        FromHost<H2R_TileStateChange>(granted =>
        {
            foreach (var stone in granted.Rows)
                if (awaited.Remove((stone.I, stone.J), out var gift)) TileActivateInteractiveEvent.Give(gift);
        });
    }

    /// <summary>A grant may have been lost with the line. It also states its cell, so the stone must still stand.</summary>
    protected internal override void OnGuestReady(Guest guest)
    {
        C2H_TileStateChange[] standing =
            [.. grants.With(guest).Where(stone => Tiles.Grid[stone.I, stone.J].Effective == (stone.TileType, stone.NewState))];
        if (standing.Length > 0) Room.SendTo(guest, new H2R_TileStateChange(standing));
    }

    protected internal override void OnGuestLeft(Guest guest) => grants.Forget(guest);
}
