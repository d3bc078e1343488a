using System.Buffers.Binary;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Thornveil;

/// <summary>Writes the per-cell files and "extra.sav" of one save, a batch at a time, from the first cell on.</summary>
sealed class CellWriter(TileGrid grid, SaveTransaction transaction, string worldName, CellBatch batch, SaveFixUp fixUp)
{
    readonly FileStream[] files = [.. CellBatch.Files.Select(file => transaction.OpenWorldFile(worldName, file.Name))];
    readonly FileStream extraFile = transaction.OpenWorldFile(worldName, SaveConst.extraSavName);
    readonly Queue<SpecialCell> specialCells = new(fixUp.Begin(grid));
    readonly BytePackage extraData = new();

    public TileGrid Grid => grid;
    public string WorldName => worldName;

    /// <summary>How many cells are written.</summary>
    public int Cursor { get; private set; }

    public int Remaining => grid.Count - Cursor;

    public void Write(int count)
    {
        batch.MoveTo(Cursor, count);
        EncodeBlocks();
        EncodeSpecialCells();
        batch.ExploredColors.CopyTo(batch[CellBatch.MiniMap]);
        MemoryMarshal.AsBytes(grid.Shapes.Slice(Cursor, count)).CopyTo(batch[CellBatch.Shape]);
        fixUp.Remember(Cursor, count);

        for (int file = 0; file < files.Length; file++) files[file].Write(batch[file]);
        extraFile.Write(extraData.Written);
        Cursor += count;
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void EncodeBlocks()
    {
        var bytes = batch[CellBatch.Block];
        for (int cell = batch.First, end = batch.End; cell < end; cell++, bytes = bytes[SaveConst.BLOCK_EACH_BYTE_COUNT..])
            BlockRecord.Of(grid, cell).Write(bytes);
    }

    void EncodeSpecialCells()
    {
        batch[CellBatch.Root].Clear();
        batch[CellBatch.ExtraIndex].Clear();
        extraData.BeginWrite();
        while (specialCells.TryPeek(out var cell) && cell.Index < batch.End)
        {
            specialCells.Dequeue();
            if (cell.IsRoot) batch[CellBatch.Root, cell.Index][0] = 1;
            if (cell.ExtraData is not { Length: > 0 } bytes) continue;

            var entry = batch[CellBatch.ExtraIndex, cell.Index];
            BinaryPrimitives.WriteInt32BigEndian(entry, (int)extraFile.Position + extraData.Written.Length);
            BinaryPrimitives.WriteInt32BigEndian(entry[sizeof(int)..], bytes.Length);
            extraData.WriteBytes(bytes);
        }
    }
}
