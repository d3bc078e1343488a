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

    /// <summary>Used once all large tiles are linked.</summary>
    readonly CellTraits traits;

    readonly byte[] shapes;

    bool hasAnything, isExtraDataLost;
    long extraBytesListed;

    /// <exception cref="IOException">The cells cannot be read, or the world is not the size of the grid.</exception>
    public CellReader(TileGrid grid, string folder)
    {
        this.grid = grid;
        this.folder = folder;
        files = new(folder, grid);
        traits = new(grid);
        shapes = new byte[grid.Count];
        extraFile = ArchiveFile.ReadRequired(PathOf(extraSavName));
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
        hasAnything = hasAnything || batch[CellBatch.Block].ContainsAnyExcept((byte)0);
        ClearIfWiped(CellBatch.Root, batch[CellBatch.Root].ContainsAnyExceptInRange((byte)0, (byte)1));
        ClearIfWiped(CellBatch.Shape, batch[CellBatch.Shape].Contains(WipedShape));
        ClearIfWiped(CellBatch.MiniMap, !batch[CellBatch.MiniMap].ContainsAnyExcept(byte.MaxValue) && count > grid.Width);
        ForEachNotZero(CellBatch.ExtraIndex, AttachExtraData);
        while (fixes.TryPeek(out var fix) && fix.Cell < batch.End) Apply(fixes.Dequeue());

        batch[CellBatch.MiniMap].CopyTo(MemoryMarshal.AsBytes(MiniMapSystem.oldWorldColorArray.AsSpan(batch.First)));
        batch[CellBatch.Shape].CopyTo(shapes.AsSpan(batch.First));
        WriteNumbers();
        ForEachNotZero(CellBatch.Root, Link);
    }

    /// <summary>Hands the cells to the running game.</summary>
    /// <exception cref="IOException">What was read is no world.</exception>
    public void Finish()
    {
        var unknown = traits.Find(CellTrait.Unknown);
        if (!hasAnything || unknown.Count > grid.Count / 2) throw CellFiles.Unreadable();
        if (unknown.Count > 0) SaveDamage.Note(PathOf(blockSavName));
        unknown.ForEach(LeaveEmpty);
        var special = traits.Find(CellTrait.Special);
        foreach (int cell in special)
            if (Mending.TryFindRoot(grid[cell])) SaveDamage.Note(PathOf(rootSavName));

        if (isExtraDataLost || extraBytesListed < extraFile.Length) MendExtraData();
        foreach (var (cell, bytes) in fixedExtraData)
            if (!grid[cell].IsEmpty) grid[cell].Add(new TileExtraDataComponent(bytes));

        bool areShapesLost = SaveDamage.IsNoted(PathOf(shapeSavName));
        grid.Entities.AddToAll<TileInitedComponent>(grid.Range);
        traits.TagPlainCells();

        // No file says which ground waited for turf; but a world is made with none that lies open and bare.
        foreach (int cell in traits.Find(CellTrait.BareGround, under: CellTrait.Open)) grid[cell].Add<TurfLazyComponent>();

        foreach (int index in special)
        {
            var cell = grid[index];
            cell.Initialize(shapes[index]);
            if (areShapesLost && cell.Has<TileShapeComponent>()) cell.Add<TileShapeInitingComponent>();
        }
    }

    public void Dispose() => files.Dispose();

    /// <summary>A tile that this version does not know would be reported, and the world copied, at every visit.</summary>
    void LeaveEmpty(int cell)
    {
        grid[cell].Write(TileTypeConst.Empty, 0);
        grid[cell].Remove<TileExtraDataComponent>();
        traits.Note(cell, TileTypeConst.Empty, 0);
    }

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
            if (block.IsWet) block = Pour(grid[batch.First + cell], block);
            traits.Note(batch.First + cell, block.Type, block.State);
            if (block == default) continue;
            types[cell] = new(block.Type);
            states[cell] = new(block.State);
            wallTypes[cell] = new(block.WallType);
            wallStates[cell] = new(block.WallState);
        }
    }

    /// <summary>A liquid never sits in a full block: the block gives way.</summary>
    BlockRecord Pour(Cell cell, BlockRecord block)
    {
        cell.WriteLiquids(block.Water, block.Lava);
        return grid.FindRecord(block.Type, block.State) is { IsFullBlock: true } ? block.WithTile(0, 0) : block;
    }

    void ForEachNotZero(int file, Action<Cell> visit)
    {
        int recordSize = CellBatch.Files[file].RecordSize;
        for (int record = 0; ; record++)
        {
            int zeros = batch[file][(record * recordSize)..].IndexOfAnyExcept((byte)0);
            if (zeros < 0) return;
            record += zeros / recordSize;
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
