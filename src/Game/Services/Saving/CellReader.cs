using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static Thornveil.SaveConst;

namespace Thornveil;

/// <summary>Fills an empty grid from the cell files of a world folder, a batch at a time, and mends what it can.</summary>
sealed class CellReader : IDisposable
{
    /// <summary>No tile has this shape; it is what a wiped file is full of.</summary>
    const byte WipedShape = 0xFF;

    readonly TileGrid grid;
    readonly string folder;
    readonly CellFiles files;
    readonly CellBatch batch = new();
    readonly byte[] extraFile;
    readonly Queue<FixRecord> fixes;
    readonly List<(int Cell, byte[] Bytes)> fixedExtraData;

    /// <summary>The cells that need more than their numbers. They wait until all large tiles are linked.</summary>
    readonly List<(int Index, byte Shape)> unfinished = [];

    bool hasAnything, isExtraDataLost;
    int unknownCells;
    long extraBytesListed;

    /// <exception cref="IOException">The cells cannot be read, or the world has another size than the grid.</exception>
    public CellReader(TileGrid grid, string folder)
    {
        this.grid = grid;
        this.folder = folder;
        files = new(folder, grid);
        extraFile = SaveFile.ReadRequired(PathOf(extraSavName));
        fixes = new(FixFiles.ReadCells(PathOf(fixSavName), grid).OrderBy(fix => fix.Cell));
        fixedExtraData = FixFiles.ReadExtraData(PathOf(fixExtraSavName));
    }

    public TileGrid Grid => grid;
    public string Folder => folder;
    public int Remaining => grid.Count - batch.End;

    public void Read(int count)
    {
        batch.MoveTo(batch.End, count);
        files.Fill(batch);
        ClearIfWiped(CellBatch.Root, batch[CellBatch.Root].ContainsAnyExceptInRange((byte)0, (byte)1));
        ClearIfWiped(CellBatch.Shape, batch[CellBatch.Shape].Contains(WipedShape));
        ClearIfWiped(CellBatch.MiniMap, !batch[CellBatch.MiniMap].ContainsAnyExcept(byte.MaxValue) && count > grid.Width);
        ForEachNotZero(CellBatch.ExtraIndex, AttachExtraData);
        while (fixes.TryPeek(out var fix) && fix.Cell < batch.End) Apply(fixes.Dequeue());

        batch[CellBatch.MiniMap].CopyTo(MemoryMarshal.AsBytes(MiniMapSystem.oldWorldColorArray.AsSpan(batch.First)));
        WriteNumbers();
        HandOnCells();
        ForEachNotZero(CellBatch.Root, Link);
    }

    /// <summary>Hands the cells to the running game.</summary>
    /// <exception cref="IOException">What was read is no world.</exception>
    public void Finish()
    {
        if (!hasAnything || unknownCells > grid.Count / 2) throw CellFiles.Unreadable();
        if (unknownCells > 0) SaveDamage.Note(PathOf(blockSavName));
        foreach (var (index, _) in unfinished)
            if (Mending.TryFindRoot(grid[index])) SaveDamage.Note(PathOf(rootSavName));

        if (isExtraDataLost || extraBytesListed < extraFile.Length) MendExtraData();
        foreach (var (cell, bytes) in fixedExtraData) grid[cell].Add(new TileExtraDataComponent(bytes));

        bool areShapesLost = SaveDamage.IsNoted(PathOf(shapeSavName));
        grid.Entities.AddToAll<TileInitedComponent>(grid.Range);
        foreach (var (index, shape) in unfinished)
        {
            var cell = grid[index];
            if (grid.FindRecord(cell.Type, cell.State) is null) cell.Remove<TileInitedComponent>();
            else cell.Initialize(shape);
            if (areShapesLost && cell.Has<TileShapeComponent>()) cell.Add<TileShapeInitingComponent>();
        }
    }

    public void Dispose() => files.Dispose();

    /// <summary>The bytes and their index disagree.</summary>
    void MendExtraData()
    {
        bool isIndexAtFault = SaveDamage.IsNoted(PathOf(extraILSavName)) || (extraBytesListed == 0 && extraFile.Length > 0);
        SaveDamage.Note(PathOf(isIndexAtFault ? extraILSavName : extraSavName));
        if (isIndexAtFault) LostExtraIndex.Rebuild(grid, extraFile);
    }

    void ClearIfWiped(int file, bool isWiped)
    {
        if (!isWiped) return;
        batch[file].Clear();
        SaveDamage.Note(PathOf(CellBatch.Files[file].Name));
    }

    /// <summary>Where a chest's newest contents are lost, those of a moment before are better than none.</summary>
    void Apply(FixRecord fix)
    {
        bool isSameTile = BlockRecord.Read(batch[CellBatch.Block, fix.Cell]).Type == fix.Block.Type;
        if (!isSameTile || !SaveDamage.IsNoted(PathOf(fixExtraSavName))) grid[fix.Cell].Remove<TileExtraDataComponent>();
        fix.LayOver(batch);
    }

    /// <summary>The sky is left alone: its memory is not even handed out before somebody writes there.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void WriteNumbers()
    {
        var blocks = batch.Blocks;
        var types = grid.Types.AsSpan(batch.First, blocks.Length);
        var states = grid.States.AsSpan(batch.First, blocks.Length);
        var wallTypes = grid.WallTypes.AsSpan(batch.First, blocks.Length);
        var wallStates = grid.WallStates.AsSpan(batch.First, blocks.Length);
        for (int cell = 0; cell < blocks.Length; cell++)
        {
            var block = blocks[cell];
            if (block == default) continue;
            types[cell] = new(block.Type);
            states[cell] = new(block.State);
            wallTypes[cell] = new(block.WallType);
            wallStates[cell] = new(block.WallState);
        }
    }

    /// <summary>Neighbours are mostly alike: what they need beyond their numbers is found once for each run.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void HandOnCells()
    {
        var blocks = batch.Blocks;
        for (int first = 0, end = 0; first < blocks.Length; first = end)
        {
            while (end < blocks.Length && blocks[end] == blocks[first]) end++;
            HandOn(batch.First + first, end - first, blocks[first]);
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    void HandOn(int first, int count, BlockRecord block)
    {
        hasAnything |= block != default;
        if (block.IsWet) block = Pour(first, count, block);
        var tile = grid.FindRecord(block.Type, block.State);
        if (tile is null) unknownCells += count;
        else if (!tile.IsFullBlock) WakeBareGroundBelow(first, count);

        if (tile is null || !Cell.IsPlain(tile))
        {
            var shapes = batch[CellBatch.Shape].Slice(first - batch.First, count);
            for (int cell = 0; cell < count; cell++) unfinished.Add((first + cell, shapes[cell]));
        }
        else if (tile.HaveEcsObject) grid.Entities.AddToAll<HaveEcsObject>(grid.Range.Slice(first, count));
    }

    /// <summary>No file says which ground waited for turf; but a world is made with none that lies open and bare.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void WakeBareGroundBelow(int first, int count)
    {
        var types = MemoryMarshal.Cast<TileTypeComponent, short>(grid.Types.AsSpan(0, Math.Max(0, first + count - grid.Width)));
        for (int cell = Math.Max(0, first - grid.Width); cell < types.Length; cell++)
        {
            int skipped = types[cell..].IndexOfAny(TileTypeConst.Mud, TileTypeConst.Stone);
            if (skipped < 0) return;
            cell += skipped;
            if (grid.States[cell].state == TurfGrowthRules.StateNormal) grid[cell].Add<TurfLazyComponent>();
        }
    }

    /// <summary>A liquid never sits in a full block: the block gives way.</summary>
    BlockRecord Pour(int first, int count, BlockRecord block)
    {
        if (grid.FindRecord(block.Type, block.State) is { IsFullBlock: true }) block = block.WithTile(0, 0);
        for (int cell = first; cell < first + count; cell++)
        {
            grid[cell].Write(block.Type, block.State);
            grid[cell].WriteLiquids(block.Water, block.Lava);
        }
        return block;
    }

    void ForEachNotZero(int file, Action<Cell> visit)
    {
        int recordSize = CellBatch.Files[file].RecordSize;
        for (int record = 0; batch[file][(record * recordSize)..].IndexOfAnyExcept((byte)0) is >= 0 and var skipped; record++)
        {
            record += skipped / recordSize;
            visit(grid[batch.First + record]);
        }
    }

    static void Link(Cell root)
    {
        var footprint = new Footprint(root, root.Data);
        if (footprint.IsLarge && footprint.Cells.All(cell => cell.Exists)) footprint.Link();
    }

    void AttachExtraData(Cell cell)
    {
        var entry = batch[CellBatch.ExtraIndex, cell.Index];
        int offset = BitUtil.ConvertToInt(entry), length = BitUtil.ConvertToInt(entry[sizeof(int)..]);
        if (FixFiles.Slice(extraFile, offset, length) is not { } bytes) isExtraDataLost = true;
        else if (length > 0)
        {
            cell.Add(new TileExtraDataComponent(bytes));
            extraBytesListed += length;
        }
    }

    string PathOf(string savName) => Path.Combine(folder, savName);
}
