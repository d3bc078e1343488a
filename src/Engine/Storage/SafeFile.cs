using System.Runtime.InteropServices;
using System.Text;
using Microsoft.Win32.SafeHandles;

namespace Engine.Storage;

/// <summary>Writing that a crash cannot spoil: afterwards the file is the old one or the new one, whole.</summary>
public static class SafeFile
{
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
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        using var stream = File.Create(path);
        write(stream);
        stream.Flush(flushToDisk: true);
    }

    /// <summary>Renames a file over another, even a read-only one. A folder that stands there is put aside.</summary>
    public static void Replace(string path, string target)
    {
        if (Directory.Exists(target)) KeepAside(target);
        if (OperatingSystem.IsWindows() && File.Exists(target)) File.SetAttributes(target, FileAttributes.Normal);
        File.Move(path, target, overwrite: true);
    }

    /// <summary>
    /// Makes the names in a folder outlast a power cut: flushing a file says nothing of where it is listed. Windows
    /// has no such call.
    /// </summary>
    public static void FlushFolder(string folder)
    {
        const int ReadOnly = 0;
        if (OperatingSystem.IsWindows()) return;

        int descriptor = Open(Encoding.UTF8.GetBytes(folder + '\0'), ReadOnly);
        if (descriptor < 0) throw new IOException($"{folder}: {Marshal.GetLastPInvokeErrorMessage()}");
        using var handle = new SafeFileHandle(descriptor, ownsHandle: true);
        RandomAccess.FlushToDisk(handle);
    }

    /// <summary>Renames a damaged file, or a folder in its place, so that nothing overwrites it. Returns the new path.</summary>
    public static string KeepAside(string path)
    {
        string aside = path + ".damaged";
        for (int number = 2; Path.Exists(aside); number++) aside = $"{path}.damaged{number}";
        Directory.Move(path, aside);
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

    /// <summary>.NET refuses to open a folder.</summary>
    [DllImport("libc", EntryPoint = "open", SetLastError = true)]
    static extern int Open(byte[] path, int flags);
}
