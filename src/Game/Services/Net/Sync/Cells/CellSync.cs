namespace Thornveil.Network;

/// <summary>What the host says the cells are: a guest writes it into his grid without asking any rule.</summary>
public sealed class CellSync : RoomSubject
{
    public const int MaxRows = 1024;

    /// <summary>Nothing, for a record that no message can hold: one that is cut would be worse than none.</summary>
    public static byte[] Sendable(Cell cell, byte[]? record)
    {
        if (record is not { Length: > MessageCodec.MaxBytes }) return record ?? [];
        Log.WarningOnce($"[NetGameManager] 方块 {cell} 的附加数据超过 {MessageCodec.MaxBytes} 字节，未发送");
        return [];
    }

    /// <summary>The tile that a cell has, or is about to get.</summary>
    public static TileRow RowOf(Cell cell) =>
        new((short)cell.I, (short)cell.J, cell.Effective.Type, cell.Effective.State, Sendable(cell, cell.OwnExtraData));

    /// <summary>The old record goes first: a plant would throw out the fruit that it loses, and the host's has done so.</summary>
    public static void SetRecord(Cell cell, byte[] record)
    {
        if (cell.ExtraData.AsSpan().SequenceEqual(record)) return;
        cell.Root.Remove<TileExtraDataComponent>();
        Tiles.SetTileExtraData(cell.I, cell.J, record);
    }

    /// <summary>All there is to say of these cells: tile, record, shape, wall and liquid.</summary>
    /// <remarks>Without LINQ, whose generic code for structs would be compiled just as the first guest arrives.</remarks>
    public void SendWhole(Guest guest, List<Cell> cells)
    {
        var indices = new SortedSet<int>();
        foreach (var cell in cells) indices.Add(cell.Index);
        var ordered = new List<Cell>(indices.Count);
        foreach (int index in indices) ordered.Add(Tiles.Grid[index]);

        for (int first = 0; first < ordered.Count; first += MaxRows)
        {
            var batch = ordered.GetRange(first, Math.Min(MaxRows, ordered.Count - first));
            Room.SendTo(guest, new H2R_TileChanged(batch.ConvertAll(RowOf)));
            Room.SendTo(guest, new H2R_WallChanged(batch.ConvertAll(WallOf)));
            Room.SendTo(guest, new H2R_LiquidUpdate(batch.ConvertAll(LiquidOf)));
        }
        foreach (var cell in ordered)
            if (cell.Data.VariousShapes) Room.SendTo(guest, ShapeOf(cell));
    }

    protected internal override void Begin()
    {
        FromHost<H2R_TileChanged>(changed => SetTiles(changed.Rows));
        FromHost<H2R_WallChanged>(changed =>
        {
            foreach (var (i, j, type, state) in changed.Rows) Tiles.SetWallTypeAndState(i, j, type, state);
        });
        FromHost<H2R_LiquidUpdate>(changed =>
        {
            foreach (var row in changed.Rows) SetLiquid(row);
        });
        FromHost<H2R_TileInfoChange>(changed =>
        {
            foreach (var row in changed.Rows) TakeRecord(row);
        });
        FromHost<H2R_AnimaStateChange>(changed => SetShape(changed.Change));
    }

    public static H2R_AnimaStateChange ShapeOf(Cell cell) =>
        new(new((short)cell.I, (short)cell.J, cell.Type, cell.EffectiveShape));

    public static WallRow WallOf(Cell cell) =>
        new((short)cell.I, (short)cell.J, cell.EffectiveWall.Type, cell.EffectiveWall.State);

    /// <summary>Including what is falling into it.</summary>
    public static C2H_LiquidChanged LiquidOf(Cell cell)
    {
        byte water = cell.EffectiveVolume(LiquidKind.Water), lava = cell.EffectiveVolume(LiquidKind.Lava);
        var (liquid, volume) = lava > water ? (LiquidKind.Lava, lava) : (LiquidKind.Water, water);
        return new((short)cell.I, (short)cell.J, liquid, volume);
    }

    /// <summary>Large tiles are linked when all their cells are written, and only then know where their record belongs.</summary>
    void SetTiles(IReadOnlyList<TileRow> rows)
    {
        var known = rows.Where(row => Tiles.Grid.FindRecord(row.Type, row.State) is not null).ToList();
        foreach (var row in known)
        {
            // What he has placed ahead of the host must not end up on top, nor the record of a tile that went unseen.
            var cell = Tiles.Grid[row.I, row.J];
            cell.EndPlacement();
            if (row.ExtraData.Length == 0 && !IsAhead(cell)) ForgetRecord(cell);
            Tiles.ApplyNetworkTileChange(row.I, row.J, row.Type, row.State);
        }
        foreach (var row in known.Where(row => Tiles.Grid[row.I, row.J].Data.IsCrossTile))
            Tiles.RepairCrossTileLinksAround(row.I, row.J);
        foreach (var row in known.Where(row => row.ExtraData.Length > 0)) TakeRecord(new(row.I, row.J, row.Type, row.ExtraData));
    }

    /// <summary>The level includes what was falling there; and what lies above may fall now, or no longer.</summary>
    static void SetLiquid(C2H_LiquidChanged row)
    {
        var cell = Tiles.Grid[row.I, row.J];
        cell.Remove<LiquidWaterAddBufferData>();
        cell.Remove<LiquidLavaAddBufferData>();
        Tiles.SetLiquid(row.I, row.J, row.Liquid, row.Volume);
        cell.Above.WakeLiquid();
    }

    static void ForgetRecord(Cell cell)
    {
        cell.Remove<TileExtraDataComponent>();
        cell.Remove<TileExtraDataChangeComponent>();
    }

    bool IsAhead(Cell cell) => Room.Subject<ContainerLending>().HasUnconfirmedMoves(cell);

    void TakeRecord(C2H_TileInfoChange row)
    {
        if (Tiles.Grid[row.I, row.J] is not { IsEmpty: false } cell || cell.Type != row.TileType || IsAhead(cell)) return;
        SetRecord(cell, row.ExtraData);
        TileExtraDataNetSync.NotifyTileExtraDataSynced(row.I, row.J, row.TileType);
    }

    static void SetShape(C2H_AnimaStateChange change)
    {
        var (i, j, type, shape) = change;
        if (type == TileTypeConst.Door) DoorShapeNetUtil.ApplyDoorShapeByNet(i, j, type, shape);
        else if (Tiles.GetTileType(i, j) == type) Tiles.ApplyNetworkTileShape(i, j, shape);
    }
}
