using Engine.Storage;

namespace Thornveil;

/// <summary>Brings whole files into a folder of the archive. A link may have put that on another drive.</summary>
static class Delivery
{
    /// <summary>In the folder itself, because only there is every file sure to be on its drive.</summary>
    const string Waiting = ".saving";

    /// <summary>
    /// Can be begun again after a crash at any moment. The original of a world's record goes last: as long as anything is left to
    /// move, it tells which save this is. On the same drive a copy of it arrives first, and tells the same of the other folder.
    /// </summary>
    public static void Move(string folder, string home)
    {
        var files = new DirectoryInfo(folder).GetFiles().OrderBy(file => file.Name == SaveConst.worldSavName).ToArray();
        if (files is []) return;

        if (!CanRename(MakeRoomIn(home), Path.Combine(folder, Path.GetRandomFileName())))
        {
            Copy(files, home);

            // An empty folder shows that they have arrived, as after a rename. That drive may be away at the next start.
            foreach (var file in files) SafeFile.Delete(file.FullName);
            ArchiveFolder.Flush(folder);
            return;
        }
        if (files is [.., { Name: SaveConst.worldSavName } record])
            SafeFile.Write(Path.Combine(home, record.Name), File.ReadAllBytes(record.FullName));
        Replace(files, home);
    }

    /// <summary>Nothing is replaced before all copies are on the disk, so a full one does no harm.</summary>
    public static void Copy(IEnumerable<FileInfo> files, string home)
    {
        string room = MakeRoomIn(home);
        try
        {
            Replace(CopyThrough(files, room), home);
        }
        finally
        {
            ArchiveFolder.TryDelete(room);
        }
    }

    /// <summary>When it returns, the copies are on the disk. They are not read-only.</summary>
    public static FileInfo[] CopyThrough(IEnumerable<FileInfo> files, string folder)
    {
        // A list that is made while copying ends early, as if it were whole, when its drive goes away.
        FileInfo[] originals = [.. files];
        return Array.ConvertAll(originals, original => CopyThrough(original, Path.Combine(folder, original.Name)));
    }

    /// <summary>
    /// File.Copy would not say when a network drive turns out to be full. Like it, this copies what another program has open, and
    /// makes no folder: where one is missing, a drive has gone.
    /// </summary>
    static FileInfo CopyThrough(FileInfo file, string path)
    {
        using var original = file.Open(FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
        using var copy = File.Create(path);
        original.CopyTo(copy);
        SafeFile.Flush(copy);
        return new(path);
    }

    static void Replace(FileInfo[] files, string home)
    {
        foreach (var file in files) SafeFile.Replace(file.FullName, Path.Combine(home, file.Name));
        ArchiveFolder.Flush(home);
    }

    /// <summary>This fails where nothing can be written.</summary>
    public static string MakeRoomIn(string home)
    {
        if (HasLostItsDrive(home)) throw new IOException($"{home}: its drive has gone.");
        string room = Path.Combine(home, Waiting);

        // What a kill has left there is of no use, and links that came with a stranger's world would lead the copies elsewhere.
        if (IsLink(room) || (Directory.Exists(room) && Directory.EnumerateFileSystemEntries(room).Any()))
            ArchiveFolder.Delete(room);
        return Directory.CreateDirectory(room).FullName;
    }

    /// <summary>A link may lead to the folder where a drive was mounted. No save is left in that.</summary>
    static bool HasLostItsDrive(string home)
    {
        string parent = Path.GetDirectoryName(home)!;
        return (IsLink(home) && !ArchiveFolder.HoldsSave(home))
            || (IsLink(parent) && ArchiveFolder.SavesIn(parent) is [])
            || (IsLink(SaveConst.archivePath) && ArchiveFolder.Parents.All(folder => ArchiveFolder.SavesIn(folder) is []));
    }

    static bool IsLink(string folder) => new DirectoryInfo(folder).LinkTarget is not null;

    /// <summary>Between drives the system copies a file instead, and such a copy may not survive a power cut.</summary>
    static bool CanRename(string folder, string newPath)
    {
        try
        {
            Directory.Move(folder, newPath);
            return true;
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            return false;
        }
    }
}
