using System.Runtime.CompilerServices;
using Engine.Storage;

namespace Thornveil;

/// <summary>Reading the small files of the archive, which may be missing or damaged.</summary>
static class SaveFile
{
    /// <summary>Null when there is no such file.</summary>
    public static byte[]? Read(string path) => File.Exists(path) ? File.ReadAllBytes(path) : null;

    /// <summary>A file that must exist, and is damaged if it ends in the middle of a record.</summary>
    public static byte[] ReadRecordFile(string path, int recordSize)
    {
        byte[] bytes = File.ReadAllBytes(path);
        if (bytes.Length % recordSize != 0) ReportDamaged(path);
        return bytes;
    }

    /// <summary>The game goes on with defaults and will overwrite the file, so a copy is kept for whoever can mend it.</summary>
    public static void ReportDamaged(string path)
    {
        string aside = $"{path}.damaged-{File.GetLastWriteTimeUtc(path):yyyyMMdd-HHmmss}";
        Debug.LogError($"[ThornveilLoadSystem] 存档文件损坏，缺失的部分使用默认值: {path}");
        try
        {
            File.Copy(path, aside, overwrite: true);
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Debug.LogError($"[ThornveilLoadSystem] 无法留下副本: {e.Message}");
        }
    }

    /// <summary>One reader for each whole record of a file; a broken last one is left out.</summary>
    public static IEnumerable<BytePackage> Records(byte[] file, int recordSize) =>
        Enumerable.Range(0, file.Length / recordSize)
            .Select(number => new BytePackage(file) { PointerIndex = number * recordSize });

    /// <summary>Records of one size, each filled up with zeros.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static byte[] FromRecords<T>(IEnumerable<T> items, int recordSize, Action<BytePackage, T> write)
    {
        var file = new BytePackage();
        var zeros = new byte[recordSize];
        foreach (var item in items)
        {
            int end = file.Written.Length + recordSize;
            write(file, item);
            file.WriteBytes(zeros.AsSpan(0, end - file.Written.Length));
        }
        return file.Written.ToArray();
    }
}
