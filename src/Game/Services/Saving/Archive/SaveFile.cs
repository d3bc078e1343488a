using System.Runtime.CompilerServices;
using Engine.Storage;

namespace Thornveil;

/// <summary>Reading the small files of the archive, which may be missing or damaged.</summary>
static class SaveFile
{
    /// <summary>Null when there is no such file.</summary>
    public static byte[]? Read(string path) => File.Exists(path) ? File.ReadAllBytes(path) : null;

    /// <summary>Null when there is no such file, or it cannot be read.</summary>
    public static byte[]? TryRead(string path)
    {
        try
        {
            return Read(path);
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Debug.LogError($"[ThornveilLoadSystem] {e.Message}");
            return null;
        }
    }

    /// <summary>A file that every save writes. Empty, and noted as damage, when it is missing, unreadable or wiped.</summary>
    public static byte[] ReadRequired(string path)
    {
        if (TryRead(path) is { } bytes && !IsWiped(bytes)) return bytes;
        SaveDamage.Note(path);
        return [];
    }

    /// <summary>The records of such a file that are whole and make sense; any other is noted as damage.</summary>
    public static List<T> ReadRecords<T>(string path, int recordSize, Func<BytePackage, T> read, Func<T, bool> isSound)
    {
        byte[][] chunks = [.. ReadRequired(path).Chunk(recordSize)];
        var records = chunks.Where(chunk => chunk.Length == recordSize && !IsWiped(chunk))
            .Select(chunk => read(new(chunk))).Where(isSound).ToList();
        if (records.Count < chunks.Length) SaveDamage.Note(path);
        return records;
    }

    /// <summary>
    /// Nothing but zeros or nothing but ones, as a failing disk leaves them. A lone count of 0 is how an empty list is stored.
    /// </summary>
    public static bool IsWiped(ReadOnlySpan<byte> bytes)
    {
        if (bytes is not [0 or 0xFF, ..] || bytes.ContainsAnyExcept(bytes[0])) return false;
        return bytes[0] == 0xFF || bytes.Length > sizeof(int);
    }

    /// <summary>In Unix seconds; it stands in for a save time that was lost.</summary>
    public static int LastWrittenIn(string folder) =>
        DateTimeUtils.DateTimeToTimestampReturnInt(Directory.GetLastWriteTimeUtc(folder));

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
