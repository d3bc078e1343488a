using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text;

namespace Engine.Storage;

/// <summary>Writing that a crash cannot spoil: afterwards the file is the old one or the new one, whole.</summary>
public static class SafeFile
{
    static readonly TimeSpan LongestWait = TimeSpan.FromSeconds(2), PauseBetweenTries = TimeSpan.FromMilliseconds(20),
        ImpatientAfterwards = TimeSpan.FromSeconds(10);

    /// <summary>What has stayed open, and from when it is worth waiting for again.</summary>
    static readonly ConcurrentDictionary<string, long> keptOpen = [];

    public static void Write(string path, byte[] bytes) => Write(path, stream => stream.Write(bytes));

    public static void Write(string path, string text) => Write(path, Encoding.UTF8.GetBytes(text));

    /// <summary>
    /// Writes beside the file, flushes to the disk, then renames over it. Makes the folder if need be, and leaves none behind
    /// when it fails: an empty one would pass for something damaged.
    /// </summary>
    public static void Write(string path, Action<Stream> write)
    {
        string beside = path + ".tmp", folder = Path.GetDirectoryName(Path.GetFullPath(path))!;
        bool isFirstInFolder = !Directory.Exists(folder);
        try
        {
            // A link of that name, which may have come with a stranger's world, would lead the bytes into another file.
            if (!isFirstInFolder) File.Delete(beside);
            WriteThrough(beside, write);
            Replace(beside, path);
            FlushFolder(folder);
        }
        finally
        {
            if (File.Exists(beside)) File.Delete(beside);
            if (isFirstInFolder && !File.Exists(path) && Directory.Exists(folder)) Directory.Delete(folder);
        }
    }

    /// <summary>The first half of that: when it returns, the file is on the disk. A crash may leave a part of it.</summary>
    public static void WriteThrough(string path, Action<Stream> write)
    {
        DataFolder.CheckPlaceOf(path);
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        using var stream = File.Create(path);
        write(stream);
        Flush(stream);
    }

    /// <summary>When it returns, all that was written is on the disk. A full network drive says only now that it is.</summary>
    public static void Flush(FileStream file)
    {
        file.Flush();
        if (!OperatingSystem.IsWindows()) Disk.Flush(file.SafeFileHandle, file.Name);

        // On macOS this goes on to what the drive itself keeps back.
        if (!OperatingSystem.IsLinux()) file.Flush(flushToDisk: true);
    }

    /// <summary>Renames a file over another, even a read-only one. A folder that stands there is put aside.</summary>
    public static void Replace(string path, string target)
    {
        if (Directory.Exists(target)) KeepAside(target);
        if (OperatingSystem.IsWindows() && File.Exists(target)) File.SetAttributes(target, FileAttributes.Normal);
        Retry(target, () => File.Move(path, target, overwrite: true));
    }

    /// <summary>Gives a file or a folder a name that nothing has yet.</summary>
    public static void Rename(string path, string newPath) => Retry(path, () => Directory.Move(path, newPath));

    /// <summary>Deletes a file, if it exists.</summary>
    public static void Delete(string path) => Retry(path, () => File.Delete(path));

    /// <summary>Deletes a folder with all that is in it, if it exists.</summary>
    public static void DeleteFolder(string folder)
    {
        if (!Directory.Exists(folder)) return;
        if (OperatingSystem.IsWindows())
            foreach (var file in new DirectoryInfo(folder).GetFiles("*", SearchOption.AllDirectories)) file.IsReadOnly = false;
        Retry(folder, () => Directory.Delete(folder, recursive: true));
    }

    /// <summary>
    /// Takes a step that Windows refuses while another program has the file open, or one in the folder. A virus scanner
    /// reads whatever was just written, so the step has failed only when it still fails after a while. The next ones with the
    /// same path are then tried only once: whoever keeps a file open is no scanner, and every list and every
    /// small write, which first put the archive right, would wait for it again.
    /// </summary>
    public static void Retry(string path, Action step)
    {
        long start = Stopwatch.GetTimestamp();
        while (true)
        {
            try
            {
                step();
                return;
            }
            catch (Exception e) when (MayBeOpenElsewhere(e) && IsWorthWaiting(path, start))
            {
                Thread.Sleep(PauseBetweenTries);
            }
        }
    }

    /// <summary>
    /// Makes the names in a folder outlast a power cut: flushing a file says nothing of where it is listed. Windows
    /// has no such call.
    /// </summary>
    public static void FlushFolder(string folder)
    {
        if (OperatingSystem.IsWindows()) return;
        using var held = new HeldFolder(folder);
        held.Flush();
    }

    /// <summary>Renames a damaged file, or a folder in its place, so that nothing overwrites it. Returns the new path.</summary>
    public static string KeepAside(string path)
    {
        string aside = path + ".damaged";
        for (int number = 2; Path.Exists(aside); number++) aside = $"{path}.damaged{number}";
        Rename(path, aside);
        return aside;
    }

    /// <summary>An exception filter for what the file system may answer to any call.</summary>
    public static bool IsFailure(Exception e) => e is IOException or UnauthorizedAccessException;

    /// <summary>The one failure that a player can put right at once, if he is told.</summary>
    public static bool IsDiskFull(Exception e)
    {
        const int WindowsDiskFull = 112, NoSpaceLeft = 28;
        return e is IOException && (e.HResult & 0xFFFF) == (OperatingSystem.IsWindows() ? WindowsDiskFull : NoSpaceLeft);
    }

    static bool IsWorthWaiting(string path, long start)
    {
        long now = Stopwatch.GetTimestamp();
        if (now < keptOpen.GetValueOrDefault(path)) return false;
        if (Stopwatch.GetElapsedTime(start, now) < LongestWait) return true;
        keptOpen[path] = now + (long)(ImpatientAfterwards.TotalSeconds * Stopwatch.Frequency);
        return false;
    }

    /// <summary>Only Windows answers with a sharing violation. Elsewhere the other two would never go away.</summary>
    static bool MayBeOpenElsewhere(Exception e)
    {
        const uint Win32 = 0x8007_0000, AccessDenied = Win32 | 5, SharingViolation = Win32 | 32, FolderNotEmpty = Win32 | 145;
        return (uint)e.HResult == SharingViolation
            || (OperatingSystem.IsWindows() && (uint)e.HResult is AccessDenied or FolderNotEmpty);
    }
}
