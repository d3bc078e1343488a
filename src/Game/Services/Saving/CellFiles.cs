using System.Runtime.InteropServices;
using Engine.Storage;
using Microsoft.Win32.SafeHandles;
using static Thornveil.SaveConst;

namespace Thornveil;

/// <summary>The open per-cell files of a world. Only "block.sav" must be whole; what another lacks reads as zeros.</summary>
sealed class CellFiles : IDisposable
{
    readonly string folder;
    readonly SafeFileHandle?[] files;

    /// <exception cref="IOException">The cells cannot be read, or the world is not the size of the grid.</exception>
    public CellFiles(string folder, TileGrid grid)
    {
        this.folder = folder;
        files = [.. CellBatch.Files.Select(file => ArchiveFile.TryOpen(PathOf(file.Name)))];
        try
        {
            CheckSizes(grid);
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    public static IOException Unreadable() => new($"{blockSavName} 缺失或已损坏，存档未被改动");

    /// <exception cref="IOException">A part of "block.sav" cannot be read.</exception>
    public void Fill(CellBatch batch)
    {
        for (int file = 0; file < files.Length; file++) Fill(file, batch[file], batch.First);
    }

    public void Dispose() => Array.ForEach(files, file => file?.Dispose());

    void Fill(int file, Span<byte> records, int firstCell)
    {
        var (name, recordSize) = CellBatch.Files[file];
        int read = ArchiveFile.Read(files[file], records, (long)firstCell * recordSize);
        if (read == records.Length) return;
        if (file == CellBatch.Block) throw Unreadable();
        SaveDamage.Note(PathOf(name));
        records[read..].Clear();
    }

    /// <summary>No file says how large its world is. Most agree on the cell count; the ground line gives the columns.</summary>
    void CheckSizes(TileGrid grid)
    {
        long[] lengths = [.. files.Select(file => file is null ? 0 : RandomAccess.GetLength(file))];
        long[] counts = [.. lengths.Select((length, file) => length / CellBatch.Files[file].RecordSize)];
        long cells = counts.Where(count => count > 0).CountBy(count => count)
            .OrderBy(votes => (votes.Value, votes.Key == grid.Count)).LastOrDefault().Key;
        if (cells == 0 || counts[CellBatch.Block] < cells) throw Unreadable();

        int columns = (ArchiveFile.TryRead(PathOf(groundHeightSavName))?.Length ?? 0) / GROUND_HEIGHT_EACH_BYTE_COUNT;
        if (cells != grid.Count || (columns != grid.Width && AreRowsRather(columns, grid)))
            throw new IOException($"存档的世界大小（{cells} 格，{columns} 列）与当前世界（{grid.Height}×{grid.Width}）不一致");

        foreach (var (file, (name, recordSize)) in CellBatch.Files.Index())
            if (lengths[file] != cells * recordSize) SaveDamage.Note(PathOf(name));
    }

    /// <summary>
    /// Tells a world of another shape from a ground line of the wrong length: cut into rows of the right width, most
    /// cells are like the one above them.
    /// </summary>
    bool AreRowsRather(int columns, TileGrid grid)
    {
        if (columns < WorldSize.MinWorldGridAxis || grid.Count % columns != 0 || columns >= grid.Count) return false;
        var blocks = new ulong[grid.Count];
        Fill(CellBatch.Block, MemoryMarshal.AsBytes(blocks.AsSpan()), firstCell: 0);
        return LikenessAt(columns) > LikenessAt(grid.Width);

        double LikenessAt(int width) =>
            Enumerable.Range(0, blocks.Length - width).Average(cell => blocks[cell] == blocks[cell + width] ? 1 : 0);
    }

    string PathOf(string savName) => Path.Combine(folder, savName);
}
