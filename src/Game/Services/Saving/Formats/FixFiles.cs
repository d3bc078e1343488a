using System.Runtime.InteropServices;
using static Thornveil.SaveConst;

namespace Thornveil;

/// <summary>A cell that changed after the save had written it: all that the per-cell files say of it, once more.</summary>
readonly record struct FixRecord(int Cell, BlockRecord Block, byte Root, byte Shape, MiniMapSystem.Color Explored)
{
    /// <summary>Puts it in place of what the per-cell files said.</summary>
    public void LayOver(CellBatch batch)
    {
        var old = BlockRecord.Read(batch[CellBatch.Block, Cell]);
        var block = Block is { WallType: 0, IsWet: true } ? Block.WithWall(old.WallType, old.WallState) : Block;
        block.Write(batch[CellBatch.Block, Cell]);
        batch[CellBatch.Root, Cell][0] = Root;
        batch[CellBatch.Shape, Cell][0] = Shape;
        MemoryMarshal.Write(batch[CellBatch.MiniMap, Cell], Explored);
    }
}

/// <summary>"fix.sav" and "fixExtra.sav".</summary>
static class FixFiles
{
    public static byte[] EncodeCells(IEnumerable<EffectiveCell> cells) =>
        ArchiveFile.FromRecords(cells, FIX_EACH_BYTE_COUNT, (file, cell) =>
        {
            Span<byte> block = stackalloc byte[BLOCK_EACH_BYTE_COUNT];
            cell.Block.Write(block);
            var (red, green, blue) = MiniMapSystem.oldWorldColorArray[cell.Index];

            file.WriteInt(cell.Index);
            file.WriteBytes(block);
            file.WriteBool(cell.IsRoot);
            file.WriteBytes([cell.Shape, red, green, blue]);
        });

    public static List<FixRecord> ReadCells(string path, TileGrid grid) => ArchiveFile.ReadRecords(
        path, FIX_EACH_BYTE_COUNT,
        record => new FixRecord(
            record.ReadInt(), BlockRecord.Read(record.ReadBytes(BLOCK_EACH_BYTE_COUNT)), record.ReadByte(), record.ReadByte(),
            new(record.ReadByte(), record.ReadByte(), record.ReadByte())),
        isSound: fix => fix.Cell >= 0 && fix.Cell < grid.Count);

    public static byte[] EncodeExtraData(IEnumerable<EffectiveCell> cells) => BytePackage.Encode(file =>
    {
        var entries =
            cells.Select(cell => (cell.Index, Bytes: cell.ExtraData ?? [])).Where(entry => entry.Bytes.Length > 0).ToList();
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

    /// <summary>The entries that lie within the file.</summary>
    public static List<(int Cell, byte[] Bytes)> ReadExtraData(string path)
    {
        byte[] file = ArchiveFile.ReadRequired(path);
        var table = new BytePackage(file);
        var entries = new List<(int Cell, byte[] Bytes)>();
        int count = table.ReadInt();
        for (int left = count; left > 0 && !table.Failed; left--)
        {
            int cell = table.ReadInt(), offset = table.ReadInt(), length = table.ReadInt();
            if (!table.Failed && Slice(file, offset, length) is { } bytes) entries.Add((cell, bytes));
        }

        int soundLength = sizeof(int) + entries.Sum(entry => FIX_EXTRA_EACH_BYTE_COUNT + entry.Bytes.Length);
        if (entries.Count != count || file.Length != soundLength) SaveDamage.Note(path);
        return entries;
    }

    /// <summary>Null for a stretch that the file does not have.</summary>
    public static byte[]? Slice(byte[] file, int offset, int length) =>
        offset >= 0 && length >= 0 && length <= file.Length - offset ? file[offset..(offset + length)] : null;
}
