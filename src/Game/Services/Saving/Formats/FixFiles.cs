using System.Runtime.InteropServices;
using static Thornveil.SaveConst;

namespace Thornveil;

/// <summary>A cell that changed after the save had written it: all that the per-cell files say of it, once more.</summary>
readonly record struct FixRecord(int Cell, BlockRecord Block, byte Root, byte Shape, MiniMapSystem.Color Explored)
{
    /// <summary>Puts it in the place of what the per-cell files said.</summary>
    public void LayOver(CellBatch batch)
    {
        var old = BlockRecord.Read(batch[CellBatch.Block, Cell]);
        var block = Block is { WallType: 0, IsWet: true }
            ? Block with { WallType = old.WallType, WallState = old.WallState }
            : Block;
        block.Write(batch[CellBatch.Block, Cell]);
        batch[CellBatch.Root, Cell][0] = Root;
        batch[CellBatch.Shape, Cell][0] = Shape;
        MemoryMarshal.Write(batch[CellBatch.MiniMap, Cell], Explored);
        batch[CellBatch.ExtraIndex, Cell].Clear();
    }
}

/// <summary>"fix.sav" and "fixExtra.sav".</summary>
static class FixFiles
{
    public static byte[] EncodeCells(IEnumerable<Cell> cells) => SaveFile.FromRecords(cells, FIX_EACH_BYTE_COUNT, (file, cell) =>
    {
        Span<byte> block = stackalloc byte[BLOCK_EACH_BYTE_COUNT];
        BlockRecord.Of(cell.Grid, cell.Index).Write(block);
        var (red, green, blue) = MiniMapSystem.oldWorldColorArray[cell.Index];

        file.WriteInt(cell.Index);
        file.WriteBytes(block);
        file.WriteBool(cell.Has<TileRootComponent>());
        file.WriteBytes([cell.Shape, red, green, blue]);
    });

    public static IEnumerable<FixRecord> DecodeCells(byte[] file) => SaveFile.Records(file, FIX_EACH_BYTE_COUNT).Select(record =>
        new FixRecord(
            record.ReadInt(), BlockRecord.Read(record.ReadBytes(BLOCK_EACH_BYTE_COUNT)), record.ReadByte(), record.ReadByte(),
            new(record.ReadByte(), record.ReadByte(), record.ReadByte())));

    public static byte[] EncodeExtraData(IEnumerable<Cell> cells) => BytePackage.Encode(file =>
    {
        var entries =
            cells.Select(cell => (cell.Index, Bytes: cell.OwnExtraData ?? [])).Where(entry => entry.Bytes.Length > 0).ToList();
        file.WriteInt(entries.Count);
        int offset = sizeof(int) + entries.Count * FIX_EXTRA_EACH_BYTE_COUNT;
        foreach (var (cell, bytes) in entries)
        {
            file.WriteInt(cell);
            file.WriteInt(offset);
            file.WriteInt(bytes.Length);
            offset += bytes.Length;
        }
        foreach (var (_, bytes) in entries) file.WriteBytes(bytes);
    });

    /// <summary>The bytes of an entry are null when they lie beyond the file.</summary>
    public static IEnumerable<(int Cell, byte[]? Bytes)> DecodeExtraData(byte[] file)
    {
        var table = new BytePackage(file);
        for (int left = table.ReadInt(); left > 0 && !table.Failed; left--)
        {
            var cell = table.ReadInt();
            var offset = table.ReadInt();
            var length = table.ReadInt();
            yield return (cell, table.Failed ? null : Slice(file, offset, length));
        }
    }

    /// <summary>Null for a stretch that the file does not have.</summary>
    public static byte[]? Slice(byte[] file, int offset, int length) =>
        offset >= 0 && length >= 0 && length <= file.Length - offset ? file[offset..(offset + length)] : null;
}
