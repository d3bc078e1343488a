using System.IO.Compression;
using Engine.Storage;

namespace Thornveil.MapEditor;

/// <summary>The zip around a package's files.</summary>
static class PackageZip
{
    public static void Write(Stream target, IEnumerable<(string Name, byte[] Bytes)> files)
    {
        using var archive = new ZipArchive(target, ZipArchiveMode.Create, leaveOpen: true);
        foreach (var (name, bytes) in files)
        {
            using var entry = archive.CreateEntry(name, CompressionLevel.SmallestSize).Open();
            entry.Write(bytes);
        }
    }

    public static byte[] ReadRequiredEntry(ZipArchive archive, string entryName, string missingEntry)
    {
        var entry = archive.GetEntry(entryName) ?? throw new InvalidDataException(missingEntry + entryName);
        if (entry.Length is < 0 or > MapPackageCodec.MaxZipEntryBytes) throw new InvalidDataException($"{entryName} 文件大小非法");

        var bytes = new byte[entry.Length];
        return IsWhole(entry, bytes) ? bytes : throw new EndOfStreamException($"{entryName} 数据不完整");
    }

    /// <summary>
    /// The zip reader throws when it meets damage. But that of .NET 10 quietly cuts off an entry that is longer than it claims,
    /// and only the checksum gives that away.
    /// </summary>
    static bool IsWhole(ZipArchiveEntry entry, Span<byte> bytes)
    {
        try
        {
            using var stream = entry.Open();
            return FillsExactly(stream, bytes) && Crc32.Of(bytes) == entry.Crc32;
        }
        catch (Exception damage) when (damage is InvalidDataException or NotSupportedException)
        {
            return false;
        }
    }

    /// <summary>Reads one byte more than expected and no further, however much the stream would inflate to.</summary>
    public static bool FillsExactly(Stream stream, Span<byte> expected) =>
        stream.ReadAtLeast(expected, expected.Length, throwOnEndOfStream: false) == expected.Length && stream.ReadByte() < 0;
}
