using System.IO.Compression;
using System.Security.Cryptography;
using Engine.Storage;

namespace Thornveil.MapEditor;

/// <summary>
/// A map as three files, in a zip or in a folder: the manifest, the cells and the sparse objects. Packages come from
/// strangers, so every length, count and digest is checked before it is believed. Whether a well-formed map makes
/// sense is for <c>MapDocumentValidator</c> to say.
/// </summary>
public static class MapPackageCodec
{
    public const int MaxPayloadBytes = 4 << 20;
    public const int MaxZipEntryBytes = 16 << 20;
    public const int MaxSparseRecordCount = 1_000_000;

    public const string ManifestFileName = "manifest.json";
    public const string CellsFileName = "cells.bin";
    public const string ObjectsFileName = "objects.bin";
    public const string ThumbnailFileName = "thumbnail.png";

    const string MissingEntry = "地图压缩包缺少 ";

    /// <summary>Also renews the document's modified time and digests. The files are on the disk when this returns.</summary>
    public static void WriteToDirectory(MapDocument document, string directoryPath)
    {
        ArgumentNullException.ThrowIfNull(document);
        RequirePath(directoryPath, nameof(directoryPath), "保存目录不能为空");
        foreach (var (name, bytes) in Encode(document))
            SafeFile.WriteThrough(Path.Combine(directoryPath, name), file => file.Write(bytes));
    }

    /// <summary>
    /// Also renews the document's digests and, if it was edited, its modified time. The file is on the disk when this returns.
    /// </summary>
    public static void WriteToZipFile(MapDocument document, string zipFilePath, bool isEdited = true)
    {
        ArgumentNullException.ThrowIfNull(document);
        RequireZipPath(zipFilePath);
        var files = Encode(document, isEdited);
        SafeFile.WriteThrough(zipFilePath, file => PackageZip.Write(file, files));
    }

    public static MapDocument ReadFromDirectory(string directoryPath)
    {
        RequirePath(directoryPath, nameof(directoryPath), "地图目录不能为空");
        return ReadFromBytes(Read(ManifestFileName), Read(CellsFileName), Read(ObjectsFileName));

        byte[] Read(string name)
        {
            string path = Path.Combine(directoryPath, name);
            if (!File.Exists(path)) throw new InvalidDataException("地图包缺少 manifest.json、cells.bin 或 objects.bin");
            return File.ReadAllBytes(path);
        }
    }

    public static MapDocument ReadFromZipFile(string zipFilePath)
    {
        using var archive = Open(zipFilePath);
        return ReadFromZip(archive, MissingEntry);
    }

    public static MapDocument ReadFromZipBytes(byte[] zipBytes)
    {
        if (zipBytes is null or []) throw new ArgumentNullException(nameof(zipBytes));
        using var archive = new ZipArchive(new MemoryStream(zipBytes));
        return ReadFromZip(archive, MissingEntry);
    }

    public static MapDocument ReadFromBytes(byte[] manifestBytes, byte[] cellsBytes, byte[] objectsBytes)
    {
        if (manifestBytes is null || cellsBytes is null || objectsBytes is null)
            throw new ArgumentNullException(null, "地图包内存数据不能为空");

        var manifest = ManifestFile.Read(manifestBytes);
        VerifyHash(cellsBytes, manifest.cellsSha256, CellsFileName);
        VerifyHash(objectsBytes, manifest.objectsSha256, ObjectsFileName);

        var document = new MapDocument(manifest);
        CellsFile.Read(cellsBytes, document);
        ObjectsFile.Read(objectsBytes, document);
        return document;
    }

    /// <summary>For listing works: no cell is read and no digest checked.</summary>
    public static MapPackageManifest ReadManifestFromZipFile(string zipFilePath)
    {
        using var archive = Open(zipFilePath);
        return ManifestFile.Read(PackageZip.ReadRequiredEntry(archive, ManifestFileName, MissingEntry));
    }

    /// <summary>False too for a file that cannot be opened, so that it does not keep the others from being listed.</summary>
    public static bool LooksLikeZipFile(string? filePath)
    {
        if (!File.Exists(filePath)) return false;
        if (!Attempt.TryRead(() => File.OpenRead(filePath), out var file, out _)) return false;
        using (file) return file.Length > 3 && file.ReadByte() == 'P' && file.ReadByte() == 'K';
    }

    public static string ComputeSha256(byte[] bytes) => Convert.ToHexStringLower(SHA256.HashData(bytes));

    public static string ComputeSha256(string filePath)
    {
        using var file = File.OpenRead(filePath);
        return Convert.ToHexStringLower(SHA256.HashData(file));
    }

    /// <summary>The same cells and the same objects, whatever the manifests say.</summary>
    public static bool HaveSameContent(MapDocument one, MapDocument other) => one.Width == other.Width
        && one.HasSameCellsAs(other) && ObjectsFile.Write(one).SequenceEqual(ObjectsFile.Write(other));

    /// <param name="missingEntry">How the message begins when one of the three files is not there.</param>
    internal static MapDocument ReadFromZip(ZipArchive archive, string missingEntry)
    {
        return ReadFromBytes(Entry(ManifestFileName), Entry(CellsFileName), Entry(ObjectsFileName));

        byte[] Entry(string name) => PackageZip.ReadRequiredEntry(archive, name, missingEntry);
    }

    static (string Name, byte[] Bytes)[] Encode(MapDocument document, bool isEdited = true)
    {
        byte[] cells = CellsFile.Write(document), objects = ObjectsFile.Write(document);
        if (isEdited) document.TouchModifiedTime();
        document.Manifest.cellsSha256 = ComputeSha256(cells);
        document.Manifest.objectsSha256 = ComputeSha256(objects);
        return [(ManifestFileName, ManifestFile.Write(document.Manifest)), (CellsFileName, cells), (ObjectsFileName, objects)];
    }

    static ZipArchive Open(string zipFilePath)
    {
        RequireZipPath(zipFilePath);
        return File.Exists(zipFilePath)
            ? ZipFile.OpenRead(zipFilePath)
            : throw new FileNotFoundException("未找到地图发布包", zipFilePath);
    }

    static void VerifyHash(byte[] bytes, string expected, string fileName)
    {
        if (!ComputeSha256(bytes).Equals(expected, StringComparison.OrdinalIgnoreCase))
            throw new InvalidDataException($"{fileName} 哈希校验失败");
    }

    static void RequireZipPath(string zipFilePath) => RequirePath(zipFilePath, nameof(zipFilePath), "zip 路径不能为空");

    static void RequirePath(string path, string parameter, string message)
    {
        if (string.IsNullOrEmpty(path)) throw new ArgumentException(message, parameter);
    }
}
