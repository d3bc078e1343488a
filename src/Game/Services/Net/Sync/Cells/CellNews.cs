namespace Thornveil.Network;

/// <summary>
/// The host tells the room of every cell that has changed. No rule has to think of it, so sand, growth, blasts and magic
/// reach the guests like a pickaxe's work.
/// </summary>
public sealed class CellNews : RoomSubject
{
    /// <summary>A flood must not fill the line. The cells that wait are sent as they are when their turn comes.</summary>
    const int MaxLiquidsATick = 512;

    readonly CellJournal journal = new();
    readonly List<TileRow> tiles = [];
    readonly List<WallRow> walls = [];
    readonly List<C2H_TileInfoChange> records = [];
    readonly List<C2H_LiquidChanged> liquids = [];

    protected internal override void Begin() { }

    protected internal override void OnFrame()
    {
        if (!IsHost) return;
        Tiles.Grid.Journal = journal;

        while (Fill(tiles, journal.Tiles, CellSync.RowOf))
        {
            Tell(new H2R_TileChanged(tiles));
            Debug.Log($"[NetSync] Host SendToRoom H2R_TileChanged count={tiles.Count} first=({tiles[0].I},{tiles[0].J}) "
                + $"type={tiles[0].Type}");
        }

        while (Fill(walls, journal.Walls, CellSync.WallOf)) Tell(new H2R_WallChanged(walls));
        while (Fill(records, journal.Records, RecordOf)) Tell(new H2R_TileInfoChange(records));
        while (journal.Shapes.TryTake(out var cell))
        {
            Tell(CellSync.ShapeOf(cell));
            Debug.Log($"[DoorShapeNet] Host 广播 H2R_AnimaStateChange pos=({cell.I},{cell.J}) shape={cell.EffectiveShape}");
        }
    }

    protected internal override void OnTick()
    {
        if (Fill(liquids, journal.Liquids, CellSync.LiquidOf, MaxLiquidsATick)) Tell(new H2R_LiquidUpdate(liquids));
    }

    protected internal override void OnEnd() => TileManager.Current?.Grid.Journal = null;

    static C2H_TileInfoChange RecordOf(Cell cell) =>
        new((short)cell.I, (short)cell.J, cell.Type, CellSync.Sendable(cell, cell.OwnExtraData));

    static bool Fill<TRow>(List<TRow> rows, CellJournal.Page page, Func<Cell, TRow> describe, int most = CellSync.MaxRows)
    {
        rows.Clear();
        while (rows.Count < most && page.TryTake(out var cell)) rows.Add(describe(cell));
        return rows.Count > 0;
    }

    void Tell<T>(in T news) where T : struct, ILayout<T>
    {
        if (Room.Guests.Count > 0) Room.SendToRoom(news);
    }
}
