using System.Runtime.CompilerServices;
using Engine.Storage;
using Microsoft.Win32.SafeHandles;

namespace Thornveil;

/// <summary>Reading the small files of the archive, which may be missing or damaged.</summary>
static class ArchiveFile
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

    /// <summary>Null when there is no such file, or it cannot be opened.</summary>
    public static SafeFileHandle? TryOpen(string path)
    {
        try
        {
            return File.OpenHandle(path);
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            return null;
        }
    }

    /// <summary>
    /// Returns how many bytes could be read. Before a bad sector a read ends as if the file did, and only the next one fails.
    /// </summary>
    public static int Read(SafeFileHandle? file, Span<byte> bytes, long offset)
    {
        int read = 0;
        try
        {
            while (file is not null && RandomAccess.Read(file, bytes[read..], offset + read) is > 0 and int more) read += more;
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Debug.LogError($"[ThornveilLoadSystem] {e.Message}");
        }
        return read;
    }

    /// <summary>
    /// A file that every save writes, as far as it can be read. It is noted as damaged when that is not all of it, and when
    /// it is missing or wiped.
    /// </summary>
    /// <param name="most">No more bytes than this are read. A longer file is noted as well.</param>
    public static byte[] ReadRequired(string path, long most = long.MaxValue)
    {
        using var file = TryOpen(path);
        long length = file is null ? 0 : RandomAccess.GetLength(file);
        var bytes = new byte[Math.Min(length, most)];
        int read = Read(file, bytes, offset: 0);
        if (file is not null && read == length && !IsWiped(bytes)) return bytes;

        SaveDamage.Note(path);
        return IsWiped(bytes.AsSpan(0, read)) ? [] : bytes[..read];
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

    /// <summary>In Unix seconds; it stands in for a save time that was lost. 0 for a folder that cannot be looked into.</summary>
    public static int LastWrittenIn(string folder) => Directory.Exists(folder)
        ? DateTimeUtils.DateTimeToTimestampReturnInt(Directory.GetLastWriteTimeUtc(folder))
        : 0;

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
