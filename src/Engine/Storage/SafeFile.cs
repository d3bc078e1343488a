using System.Text;

namespace Engine.Storage;

/// <summary>Writing that a crash cannot spoil: afterwards the file is the old one or the new one, whole.</summary>
public static class SafeFile
{
    public static void Write(string path, byte[] bytes) => Write(path, stream => stream.Write(bytes));

    public static void Write(string path, string text) => Write(path, Encoding.UTF8.GetBytes(text));

    /// <summary>Writes beside the file, flushes to the disk, then renames over it. Makes missing folders.</summary>
    public static void Write(string path, Action<Stream> write)
    {
        string beside = path + ".tmp";
        try
        {
            WriteThrough(beside, write);
            File.Move(beside, path, overwrite: true);
        }
        finally
        {
            if (File.Exists(beside)) File.Delete(beside);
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

    /// <summary>Renames a damaged file so that nothing overwrites it, and answers its new path.</summary>
    public static string KeepAside(string path)
    {
        string aside = path + ".damaged";
        for (int number = 2; File.Exists(aside); number++) aside = $"{path}.damaged{number}";
        File.Move(path, aside);
        return aside;
    }

    /// <summary>An exception filter for what the file system may answer to any call.</summary>
    public static bool IsFailure(Exception e) => e is IOException or UnauthorizedAccessException;
}
