namespace Thornveil.Network;

/// <summary>One rune stone rewards one reader: a guest gets his gift when the host says that it fell asleep for him.</summary>
public sealed class RuneReadings : RoomSubject
{
    /// <summary>On a guest, by the stone's root. If another was quicker, no answer comes.</summary>
    readonly Dictionary<(short I, short J), RuneGift> awaited = [];

    internal static bool IsReadingOf(Cell cell, int wantedTileId) =>
        cell is { Type: TileTypeConst.Rune, Data.CanInteractive: true, IsChanging: false } && wantedTileId == cell.TileId - 1;

    internal void Grant(Guest guest, C2H_TileStateChange reading)
    {
        TileActivateInteractiveEvent.PutToSleep(Tiles.Grid[reading.I, reading.J].Root);
        Room.SendTo(guest, new H2R_TileStateChange([reading]));
    }

    /// <summary>The reader has left, perhaps without his gift: the stone is awake again.</summary>
    internal static void CallOff(H2R_TileStateChange granted)
    {
        foreach (var (i, j, type, asleep) in granted.Rows)
        {
            var stone = Tiles.Grid[i, j].Root;
            if (stone.Effective != (type, asleep)) continue;
            foreach (var cell in CrossTileLinks.CellsOf(stone)) cell.RequestChange(type, (byte)(asleep + 1));
        }
    }

    protected internal override void Begin()
    {
        OnReport<TileReport.RuneRead>(reading => awaited[(reading.I, reading.J)] = reading.Gift);
        FromHost<H2R_TileStateChange>(granted =>
        {
            foreach (var (i, j, type, state) in granted.Rows)
            {
                // A grant may come late, when the stone is dug already; the cell's own news keeps it right.
                if (awaited.Remove((i, j), out var gift)) TileActivateInteractiveEvent.Give(gift);
                else if (Tiles.Grid.FindRecord(type, state) is not null) Tiles.SetTileTypeAndState(i, j, type, state);
            }
        });
    }
}
