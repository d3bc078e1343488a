using Engine.Storage;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>
/// Changes a world and a character together or not at all. The new files are written into a folder beside the others;
/// one rename of that folder decides the save; then they are moved into place. Whenever the game dies, the archive is
/// either untouched or <see cref="Recover"/> can finish the moving.
/// </summary>
sealed class SaveTransaction : IDisposable
{
    const string Worlds = "World", Roles = "Player";

    /// <summary>Files move on a worker thread while the main thread may want to read them.</summary>
    static readonly Lock moving = new();

    readonly List<FileStream> streams = [];
    readonly List<(string Path, byte[] Bytes)> smallFiles = [];

    public SaveTransaction()
    {
        Recover();
        ArchiveFolder.Delete(Undecided);
    }

    static string Undecided => Path.Combine(SaveConst.archivePath, "Saving");
    static string Decided => Path.Combine(SaveConst.archivePath, "Saved");

    /// <summary>A large file, for the caller to fill and the transaction to close.</summary>
    public FileStream OpenWorldFile(string worldName, string savName) => Open(PathOf(Worlds, worldName, savName));

    public void AddWorldFile(string worldName, string savName, byte[] bytes) =>
        smallFiles.Add((PathOf(Worlds, worldName, savName), bytes));

    public void AddRoleFile(long roleId, string savName, byte[] bytes) =>
        smallFiles.Add((PathOf(Roles, $"{roleId}", savName), bytes));

    /// <summary>Waits for the disk, so it is best called off the frame.</summary>
    public void Commit()
    {
        foreach (var (path, bytes) in smallFiles) Open(path).Write(bytes);
        foreach (var stream in streams) stream.Flush(flushToDisk: true);
        Close();
        lock (moving)
        {
            ArchiveFolder.Rename(Undecided, Decided);
            MoveIntoPlace();
        }
    }

    /// <summary>Unless it was committed, the archive stays as it was.</summary>
    public void Dispose()
    {
        Close();
        try
        {
            ArchiveFolder.Delete(Undecided);
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            // The next save begins by deleting it.
        }
    }

    /// <summary>Puts right what an interrupted save has left. It comes before every look at a world.</summary>
    public static void Recover()
    {
        lock (moving)
        {
            MoveIntoPlace();
            foreach (string worldName in ArchiveFolder.NamesIn(SaveConst.backUpFolderPath)) RestoreBackUp(worldName);
        }
    }

    /// <summary>Every step here may be the last before a crash, and all can be taken again.</summary>
    static void MoveIntoPlace()
    {
        foreach (string worldName in ArchiveFolder.NamesIn(Path.Combine(Decided, Worlds))) ReplaceWorld(worldName);
        foreach (string roleId in ArchiveFolder.NamesIn(Path.Combine(Decided, Roles)))
            MoveFiles(Path.Combine(Decided, Roles, roleId), ArchiveFolder.OfRole(roleId));
        ArchiveFolder.Delete(Decided);
    }

    /// <summary>The old folder serves as the backup until the new one is whole, so a world is never found half of each.</summary>
    static void ReplaceWorld(string worldName)
    {
        string fresh = Path.Combine(Decided, Worlds, worldName);
        string home = ArchiveFolder.OfWorld(worldName), backUp = BackUpOf(worldName);
        if (Directory.Exists(home))
        {
            ArchiveFolder.Delete(backUp);
            ArchiveFolder.Rename(home, backUp);
        }

        // Whatever else lay in the folder stays with the world, such as damaged files that were kept aside.
        if (Directory.Exists(backUp))
        {
            foreach (var entry in new DirectoryInfo(backUp).GetFileSystemInfos())
                if (Path.Combine(fresh, entry.Name) is var place && !Path.Exists(place)) Directory.Move(entry.FullName, place);
        }

        ArchiveFolder.Delete(backUp);
        ArchiveFolder.Rename(fresh, home);
    }

    /// <summary>A fragment of a backup must never replace a world.</summary>
    static void RestoreBackUp(string worldName)
    {
        string home = ArchiveFolder.OfWorld(worldName), backUp = BackUpOf(worldName);
        if (!Directory.Exists(home) || !ThornveilLoadSystem.MissingFilesIn(backUp).Any())
        {
            ArchiveFolder.Delete(home);
            ArchiveFolder.Rename(backUp, home);
        }
        else ArchiveFolder.Delete(backUp);
    }

    static void MoveFiles(string from, string to)
    {
        Directory.CreateDirectory(to);
        foreach (var file in new DirectoryInfo(from).GetFiles()) file.MoveTo(Path.Combine(to, file.Name), overwrite: true);
    }

    static string BackUpOf(string worldName) => ArchiveFolder.Below(SaveConst.backUpFolderPath, worldName);

    static string PathOf(string kind, string folderName, string savName) =>
        Path.Combine(ArchiveFolder.Below(Path.Combine(Undecided, kind), folderName), savName);

    FileStream Open(string path)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        // Without a buffer, closing has nothing left to write and cannot fail.
        var stream = new FileStream(path, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0);
        streams.Add(stream);
        return stream;
    }

    void Close() => streams.ForEach(stream => stream.Dispose());
}
