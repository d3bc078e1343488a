using System.IO.Compression;
using static Thornveil.MapEditor.MapEditorConstants;

namespace Thornveil.MapEditor;

/// <summary>"cells.bin": a header, then every chunk that is not empty, each deflated on its own. Little-endian.</summary>
static class CellsFile
{
    const int Version = 1;

    static ReadOnlySpan<byte> Magic => "TCM1"u8;

    public static byte[] Write(MapDocument document)
    {
        var chunks = Enumerable.Range(0, document.ChunkColumns * document.ChunkRows)
            .Select(index => (Index: index, Raw: PackChunk(document, index)))
            .Where(chunk => chunk.Raw.ContainsAnyExcept((byte)0))
            .ToList();

        return PackageFields.Write(writer =>
        {
            writer.Write(Magic);
            foreach (int field in HeaderOf(document)) writer.Write(field);
            writer.Write(chunks.Count);
            foreach (var (index, raw) in chunks)
            {
                writer.Write(index);
                writer.Write(raw.Length);
                writer.WriteBlock(Deflate(raw));
            }
        });
    }

    public static void Read(byte[] bytes, MapDocument document)
    {
        var reader = new BinaryReader(new MemoryStream(bytes));
        if (!reader.ReadMagic(Magic)) throw Damaged("魔数错误");
        foreach (int field in HeaderOf(document))
            if (reader.ReadInt32() != field) throw Damaged("头信息与 manifest 不一致");

        var seen = new bool[document.ChunkColumns * document.ChunkRows];
        for (int left = reader.ReadCount(seen.Length, "cells.bin Chunk 数量非法"); left > 0; left--)
        {
            var index = reader.ReadInt32();
            var rawLength = reader.ReadInt32();
            var packedLength = reader.ReadInt32();
            if ((uint)index >= seen.Length || seen[index]) throw Damaged("Chunk 索引非法或重复");
            seen[index] = true;

            var (_, _, rows, columns) = document.GetChunkBounds(index);
            if (packedLength is < 1 or > MapPackageCodec.MaxPayloadBytes || rawLength != rows * columns * CellByteCount)
                throw Damaged("Chunk 长度非法");
            if (packedLength > reader.BytesLeft) throw new EndOfStreamException("cells.bin Chunk 数据不完整");
            UnpackChunk(Inflate(reader.ReadBytes(packedLength), rawLength), document, index);
        }
        if (reader.BytesLeft > 0) throw Damaged("存在未识别的尾部数据");
    }

    static int[] HeaderOf(MapDocument document) => [Version, document.Width, document.Height, ChunkSize];

    static IEnumerable<(int I, int J)> CellsOf(MapDocument document, int chunk)
    {
        var (i, j, rows, columns) = document.GetChunkBounds(chunk);
        for (int n = 0; n < rows * columns; n++) yield return (i + n / columns, j + n % columns);
    }

    static byte[] PackChunk(MapDocument document, int chunk) => PackageFields.Write(writer =>
    {
        foreach (var (i, j) in CellsOf(document, chunk))
        {
            var cell = document.GetCell(i, j);
            writer.Write(cell.tileType);
            writer.Write(cell.tileState);
            writer.Write(cell.wallType);
            writer.Write([cell.wallState, cell.waterVolume, cell.lavaVolume]);
        }
    });

    static void UnpackChunk(byte[] raw, MapDocument document, int chunk)
    {
        var reader = new BinaryReader(new MemoryStream(raw));
        foreach (var (i, j) in CellsOf(document, chunk))
            document.SetCellWithoutDirty(i, j, new MapCell
            {
                tileType = reader.ReadInt16(),
                tileState = reader.ReadByte(),
                wallType = reader.ReadInt16(),
                wallState = reader.ReadByte(),
                waterVolume = reader.ReadByte(),
                lavaVolume = reader.ReadByte(),
            });
    }

    static byte[] Deflate(byte[] raw)
    {
        var packed = new MemoryStream();
        using (var deflater = new DeflateStream(packed, CompressionLevel.Fastest)) deflater.Write(raw);
        return packed.ToArray();
    }

    static byte[] Inflate(byte[] packed, int rawLength)
    {
        using var inflater = new DeflateStream(new MemoryStream(packed), CompressionMode.Decompress);
        var raw = new byte[rawLength];
        return PackageZip.FillsExactly(inflater, raw) ? raw : throw new InvalidDataException("Chunk 解压长度不一致");
    }

    static InvalidDataException Damaged(string how) => new($"cells.bin {how}");
}
