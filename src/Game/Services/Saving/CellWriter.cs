using System.Buffers.Binary;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Thornveil;

/// <summary>Writes a snapshot as the per-cell files and "extra.sav". It never looks at the game: any thread will do.</summary>
sealed class CellWriter(CellSnapshot cells)
{
    /// <summary>Small enough for its buffers to stay in the processor's cache, and off the large object heap.</summary>
    const int BatchSize = 8192;

    readonly CellBatch batch = new();
    readonly Queue<SpecialCell> specialCells = new(cells.SpecialCells);
    readonly BytePackage extraData = new();

    /// <param name="open">Makes a file of the world by its name; the caller closes it.</param>
    public void Write(Func<string, Stream> open)
    {
        Stream[] files = [.. CellBatch.Files.Select(file => open(file.Name))];
        while (batch.End < cells.Count)
        {
            batch.MoveTo(batch.End, Math.Min(BatchSize, cells.Count - batch.End));
            EncodeBlocks();
            EncodeSpecialCells();
            MemoryMarshal.AsBytes(cells.Explored[batch.First..batch.End]).CopyTo(batch[CellBatch.MiniMap]);
            MemoryMarshal.AsBytes(cells.Shapes[batch.First..batch.End]).CopyTo(batch[CellBatch.Shape]);
            for (int file = 0; file < files.Length; file++) files[file].Write(batch[file]);
        }
        open(SaveConst.extraSavName).Write(extraData.Written);
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void EncodeBlocks()
    {
        var bytes = batch[CellBatch.Block];
        for (int cell = batch.First, end = batch.End; cell < end; cell++, bytes = bytes[SaveConst.BLOCK_EACH_BYTE_COUNT..])
            cells.BlockAt(cell).Write(bytes);
    }

    void EncodeSpecialCells()
    {
        batch[CellBatch.Root].Clear();
        batch[CellBatch.ExtraIndex].Clear();
        while (specialCells.TryPeek(out var cell) && cell.Index < batch.End)
        {
            specialCells.Dequeue();
            if (cell.IsRoot) batch[CellBatch.Root, cell.Index][0] = 1;
            if (cell.ExtraData is not { Length: > 0 } bytes) continue;

            var entry = batch[CellBatch.ExtraIndex, cell.Index];
            BinaryPrimitives.WriteInt32BigEndian(entry, extraData.Written.Length);
            BinaryPrimitives.WriteInt32BigEndian(entry[sizeof(int)..], bytes.Length);
            extraData.WriteBytes(bytes);
        }
    }
}
