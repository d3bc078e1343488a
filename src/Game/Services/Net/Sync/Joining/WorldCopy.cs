using System.Runtime.CompilerServices;
using ThornveilWorldSystem;

namespace Thornveil.Network;

/// <summary>
/// The world on its way to one guest. Sections are sent out of a snapshot, so comparing that with the world finds exactly
/// what he has missed, whichever rule made the change.
/// </summary>
sealed class WorldCopy
{
    readonly RoomGame room;
    readonly TileGrid grid = TileManager.Instance.Grid;

    /// <summary>By the section's row and column. Without LINQ, whose generic code for structs is compiled mid-frame.</summary>
    readonly List<TileExtraEntry>?[,] records;

    // Of the section in hand.
    readonly List<CellRun> runs = [];
    readonly List<LiquidEntry> liquids = [];

    int sentSections;

    public WorldCopy(RoomGame room, Guest guest, CellSnapshot cells)
    {
        this.room = room;
        Guest = guest;
        Cells = cells;
        cells.Begin(grid);
        cells.Take(grid.Width);
        records = new List<TileExtraEntry>?[Section.Across(grid.Height), Section.Across(grid.Width)];
        NoteRecords();

        room.SendTo(guest, new WorldInitSeg_WorldBasic(
            World.Default!.GetSystem<WorldTimeSystem>().WorldTime, Seed: 0, (short)grid.Height, (short)grid.Width,
            CurrentWorld.Instance.WorldInfo.difficult, NetPvpSettings.AllowPvp));
        NetWorldMapSyncDebug.LogTileSampleFingerprint("HOST_SendWorldBasic_FROM_HOST_TILES",
            $"peer={guest.Uid} day={World.Default.GetSystem<WorldTimeSystem>().WorldDay}");
    }

    public Guest Guest { get; }
    public CellSnapshot Cells { get; }
    public bool IsSent { get; private set; }

    /// <summary>Sends the next sections, or what follows the last.</summary>
    public void Advance(int sections)
    {
        int end = Math.Min(sentSections + sections, Section.CountIn(grid));
        if (sentSections == end) SendEnd();
        while (sentSections < end) Send(Section.Numbered(sentSections++, grid));
    }

    public void SendChanges()
    {
        var aboutToChange = grid.Entities.Query()
            .Any<TileTypeChangeComponent, WallTypeChangeComponent, TileShapeChangeComponent, LiquidActiveComponent>();
        var changed = Cells.End();
        foreach (var cell in aboutToChange) changed.Add(grid[cell]);
        room.Subject<CellSync>().SendWhole(Guest, changed);
    }

    void Send(Section section)
    {
        short height = section.HeightIn(grid);
        short width = section.WidthIn(grid);

        // The next row of sections is taken bit by bit, so that no frame has to take a whole one.
        Cells.Take(Math.Max((section.FirstI + height) * grid.Width - Cells.Count, Section.Side * Section.Side));
        Gather(section, height, width);

        if (sizeof(short) + runs.Count * CellRun.Bytes < height * width * WorldInitTileCell.Bytes)
            room.SendTo(Guest, new WorldInitSeg_TileSectionRle(section, height, width, runs));
        else
            room.SendTo(Guest, new WorldInitSeg_TileSection(
                section, height, width, [.. runs.SelectMany(run => Enumerable.Repeat(run.Cell, run.Count))]));

        if (records[section.Row, section.Column] is { } held)
            room.SendTo(Guest, new WorldInitSeg_TileExtra(section, held));
        if (liquids.Count > 0) room.SendTo(Guest, new WorldInitSeg_Liquid(section, liquids));
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void Gather(Section section, int height, int width)
    {
        runs.Clear();
        liquids.Clear();
        WorldInitTileCell last = default;
        ushort repeats = 0;
        for (byte row = 0; row < height; row++)
            for (byte column = 0; column < width; column++)
            {
                int index = (section.FirstI + row) * grid.Width + section.FirstJ + column;
                var block = Cells.BlockAt(index);
                if (block.Water > 0) liquids.Add(new(row, column, LiquidKind.Water, block.Water));
                else if (block.Lava > 0) liquids.Add(new(row, column, LiquidKind.Lava, block.Lava));

                byte shape = Cells.Shapes[index].shape;
                var cell = new WorldInitTileCell(block.Type, block.State, block.WallType, block.WallState, shape);
                if (repeats > 0 && cell != last)
                {
                    runs.Add(new(repeats, last));
                    repeats = 0;
                }
                last = cell;
                repeats++;
            }
        runs.Add(new(repeats, last));
    }

    /// <inheritdoc cref="SendGround"/>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void NoteRecords()
    {
        foreach (var special in Cells.SpecialCells)
            if (special.ExtraData is not null) NoteRecord(grid[special.Index], special.ExtraData);
    }

    void NoteRecord(Cell cell, byte[] record)
    {
        if (CellSync.Sendable(cell, record) is not { Length: > 0 } bytes) return;
        var ofSection = records[cell.I / Section.Side, cell.J / Section.Side] ??= [];
        ofSection.Add(new((byte)(cell.I % Section.Side), (byte)(cell.J % Section.Side), bytes));
    }

    /// <summary>In one frame: he hears the room from the end of the copy on, so no unit can come or go unseen.</summary>
    void SendEnd()
    {
        const int MaxUnits = WorldInitSeg_EntitySnapshot.MaxUnits;
        Debug.Log("[NetWorldInitSender] TileSection 全部发送完毕，切换到 EntitySnapshot 阶段");
        var units = UnitSnapshot.Take();
        for (int first = 0; first < units.Count; first += MaxUnits)
            room.SendTo(Guest, new WorldInitSeg_EntitySnapshot(units.GetRange(first, Math.Min(MaxUnits, units.Count - first))));
        Debug.Log($"[NetWorldInitSender] EntitySnapshot 发送完成，共 {units.Count} 个实体");

        SendGround(TileManager.Instance.GroundHeights);
        room.SendTo(Guest, new WorldInitSeg_Done());
        IsSent = true;
        Debug.Log($"[NetWorldInitSender] Done 发送给 uid={Guest.Uid}，世界初始化数据发送完毕");
        NetWorldMapSyncDebug.LogTileSampleFingerprint("HOST_afterSendDone_SNAPSHOT_SENT", $"peer={Guest.Uid}");
    }

    /// <summary>Optimised from the start, or the runtime would stop a frame to do so in the middle of the loop.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void SendGround(ushort[] heights)
    {
        List<HeightRun> levels = [];
        foreach (ushort height in heights)
        {
            if (levels is [.., var last] && last.Height == height) levels[^1] = new((ushort)(last.Count + 1), height);
            else levels.Add(new(1, height));
        }

        // A run takes the room of two heights, and the count of runs that of one.
        bool isByRuns = 2 * levels.Count + 1 < heights.Length;
        if (isByRuns) room.SendTo(Guest, new WorldInitSeg_BiomeGroundRle((short)heights.Length, levels));
        else room.SendTo(Guest, new WorldInitSeg_BiomeGround(heights));
        Debug.Log($"[NetWorldInitSender] BiomeAndGround 已发送 columnCount={heights.Length} encoding={(isByRuns ? "RLE" : "RAW")}");
    }
}
