using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;
using static Thornveil.SaveConst;

namespace Thornveil;

/// <summary>
/// Fills an empty grid from the cell files of a world folder, a batch at a time. What a file lacks reads as zeros.
/// </summary>
sealed class CellReader : IDisposable
{
    readonly TileGrid grid;
    readonly string folder;
    readonly List<SafeFileHandle> files = [];
    readonly CellBatch batch = new();
    readonly byte[] extraFile;
    readonly Queue<FixRecord> fixes;

    /// <summary>The cells that need more than their numbers. They wait until all large tiles are linked.</summary>
    readonly List<(int Index, byte Shape)> unfinished = [];

    bool isExtraFileShort;

    /// <exception cref="IOException">A file cannot be read, or the world has another size than the grid.</exception>
    public CellReader(TileGrid grid, string folder)
    {
        this.grid = grid;
        this.folder = folder;
        CheckSizes();
        extraFile = File.ReadAllBytes(PathOf(extraSavName));
        byte[] fixFile = SaveFile.ReadRecordFile(PathOf(fixSavName), FIX_EACH_BYTE_COUNT);
        fixes = new(FixFiles.DecodeCells(fixFile).Where(fix => fix.Cell >= 0).OrderBy(fix => fix.Cell));
    }

    public TileGrid Grid => grid;
    public string Folder => folder;
    public int Remaining => grid.Count - batch.End;

    public void Read(int count)
    {
        batch.MoveTo(batch.End, count);
        for (int file = 0; file < CellBatch.Files.Length; file++)
        {
            var (name, recordSize) = CellBatch.Files[file];
            if (files.Count == file) files.Add(File.OpenHandle(PathOf(name)));
            batch[file][RandomAccess.Read(files[file], batch[file], (long)batch.First * recordSize)..].Clear();
        }
        while (fixes.TryPeek(out var fix) && fix.Cell < batch.End) fixes.Dequeue().LayOver(batch);

        batch[CellBatch.MiniMap].CopyTo(MemoryMarshal.AsBytes(MiniMapSystem.oldWorldColorArray.AsSpan(batch.First)));
        DecodeBlocks();
        ForEachNotZero(CellBatch.Root, Link);
        ForEachNotZero(CellBatch.ExtraIndex, AttachExtraData);
    }

    /// <summary>Hands the cells to the running game.</summary>
    public void Finish()
    {
        var fixedExtraData = FixFiles.DecodeExtraData(File.ReadAllBytes(PathOf(fixExtraSavName))).ToList();
        foreach (var (cell, bytes) in fixedExtraData)
            if (bytes is not null) grid[cell].Add(new TileExtraDataComponent(bytes));
        if (fixedExtraData.Exists(entry => entry.Bytes is null)) SaveFile.ReportDamaged(PathOf(fixExtraSavName));
        if (isExtraFileShort) SaveFile.ReportDamaged(PathOf(extraSavName));

        grid.Entities.AddToAll<TileInitedComponent>(grid.Range);
        foreach (var (index, shape) in unfinished)
        {
            var cell = grid[index];
            if (grid.FindRecord(cell.Type, cell.State) is null) cell.Remove<TileInitedComponent>();
            else cell.Initialize(shape);
        }
    }

    public void Dispose() => files.ForEach(file => file.Dispose());

    /// <summary>No file says how large its world is. The longest one tells the cells, and the ground line the columns.</summary>
    void CheckSizes()
    {
        long Records(string name, int recordSize) => new FileInfo(PathOf(name)).Length / recordSize;

        long cells = CellBatch.Files.Max(file => Records(file.Name, file.RecordSize));
        long columns = Records(groundHeightSavName, GROUND_HEIGHT_EACH_BYTE_COUNT);
        bool isWholeLine = columns >= WorldSize.MinWorldGridAxis && cells % columns == 0
            && cells / columns <= WorldSize.MaxWorldGridAxis;
        if (cells != grid.Count || (columns != grid.Width && isWholeLine))
            throw new IOException($"存档的世界大小（{cells} 格，{columns} 列）与当前世界（{grid.Height}×{grid.Width}）不一致");

        if (columns < grid.Width) SaveFile.ReportDamaged(PathOf(groundHeightSavName));
        foreach (var (name, recordSize) in CellBatch.Files)
            if (Records(name, recordSize) < cells) SaveFile.ReportDamaged(PathOf(name));
    }

    /// <summary>Neighbours are mostly alike, so each run of equal records is decoded once.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void DecodeBlocks()
    {
        ReadOnlySpan<ulong> records = MemoryMarshal.Cast<byte, ulong>(batch[CellBatch.Block]);
        for (int first = 0, end = 0; first < records.Length; first = end)
        {
            while (end < records.Length && records[end] == records[first]) end++;
            WriteRun(batch.First + first, end - first, BlockRecord.Read(MemoryMarshal.AsBytes(records[first..end])));
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    void WriteRun(int first, int count, BlockRecord block)
    {
        if (block.IsWet) block = Pour(first, count, block);
        if (block != default)
        {
            grid.Types.AsSpan(first, count).Fill(new(block.Type));
            grid.States.AsSpan(first, count).Fill(new(block.State));
            grid.WallTypes.AsSpan(first, count).Fill(new(block.WallType));
            grid.WallStates.AsSpan(first, count).Fill(new(block.WallState));
        }

        if (grid.FindRecord(block.Type, block.State) is not { } tile || !Cell.IsPlain(tile))
        {
            for (int cell = first; cell < first + count; cell++) unfinished.Add((cell, batch[CellBatch.Shape, cell][0]));
        }
        else if (tile.HaveEcsObject) grid.Entities.AddToAll<HaveEcsObject>(grid.Range.Slice(first, count));
    }

    /// <summary>A liquid never sits in a full block: the block gives way.</summary>
    BlockRecord Pour(int first, int count, BlockRecord block)
    {
        for (int cell = first; cell < first + count; cell++) grid[cell].WriteLiquids(block.Water, block.Lava);
        return grid.FindRecord(block.Type, block.State) is { IsFullBlock: true } ? block with { Type = 0, State = 0 } : block;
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
        var bytes = FixFiles.Slice(extraFile, BitUtil.ConvertToInt(entry), BitUtil.ConvertToInt(entry[sizeof(int)..]));
        if (bytes is { Length: > 0 }) cell.Add(new TileExtraDataComponent(bytes));
        isExtraFileShort |= bytes is null;
    }

    string PathOf(string savName) => Path.Combine(folder, savName);
}
