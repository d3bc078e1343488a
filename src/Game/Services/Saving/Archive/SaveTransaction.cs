using Engine.Storage;

namespace Thornveil;

/// <summary>
/// Changes a world and a character together or not at all. While the world is backed up, the new files are written into
/// a folder beside the others; one rename of that folder decides the save; then they are moved into place. Whenever the
/// game dies, <see cref="Recover"/> finds either the decision and finishes the moving, or the backup and restores it.
/// </summary>
sealed class SaveTransaction : IDisposable
{
    const string Worlds = "World", Roles = "Player";

    /// <summary>Files move on a worker thread while the main thread may want to read them.</summary>
    static readonly Lock moving = new();

    /// <summary>What lies about in the archive is no leftover then.</summary>
    [ResetWithGame] static bool isAnyRunning;

    readonly string? worldName;
    readonly Task backingUp = Task.CompletedTask;
    readonly List<Action> writers = [];
    readonly List<FileStream> streams = [];

    /// <param name="worldName">Null for a character alone.</param>
    /// <exception cref="IOException">No world can have this name, or an earlier save cannot be put right.</exception>
    public SaveTransaction(string? worldName)
    {
        Recover();
        if (worldName is not null)
        {
            this.worldName = ArchiveFolder.Checked(worldName);
            backingUp = Task.Run(() => WorldBackUp.BackUpSave(worldName));
        }
        isAnyRunning = true;
    }

    static string Undecided => Path.Combine(SaveConst.archivePath, "Saving");
    static string Decided => Path.Combine(SaveConst.archivePath, "Saved");

    public void AddCells(CellSnapshot cells) => writers.Add(() => new CellWriter(cells).Write(OpenWorldFile));

    public void AddWorldFile(string savName, byte[] bytes) => writers.Add(() => OpenWorldFile(savName).Write(bytes));

    public void AddRoleFile(long roleId, string savName, byte[] bytes) =>
        writers.Add(() => Open(Roles, $"{roleId}", savName).Write(bytes));

    /// <summary>All the writing happens here, so it is best called off the frame.</summary>
    public void Commit()
    {
        WriteBeside();
        backingUp.GetAwaiter().GetResult();
        lock (moving)
        {
            ArchiveFolder.Rename(Undecided, Decided);
            try
            {
                MoveWorlds();
            }
            catch when (worldName is not null && WorldBackUp.IsWhole(worldName))
            {
                // The character is still the old one, and the backup holds the world that goes with him.
                ArchiveFolder.Rename(Decided, Undecided);
                throw;
            }
            MoveIntoPlace();
        }
    }

    /// <summary>Unless it was committed, the backup stays for the next load.</summary>
    public void Dispose()
    {
        Task.WaitAny(backingUp);
        isAnyRunning = false;
        try
        {
            WorldBackUp.DeleteUnfinished();
            ArchiveFolder.Delete(Undecided);
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            // The next save begins by deleting them.
        }
    }

    /// <summary>Puts right what a failed or interrupted save has left. It comes before every look into the archive.</summary>
    public static void Recover()
    {
        lock (moving)
        {
            if (isAnyRunning) return;
            MoveIntoPlace();
            foreach (string worldName in ArchiveFolder.NamesIn(SaveConst.backUpFolderPath)) WorldBackUp.BackUpLoad(worldName);
        }
    }

    /// <summary>
    /// Every step here may be the last before a crash, and all can be taken again. Each is on the disk
    /// before the next begins, or a power cut could bring the backup back and lose the decision.
    /// </summary>
    static void MoveIntoPlace()
    {
        MoveWorlds();
        foreach (string worldName in DecidedFolders(Worlds)) WorldBackUp.DeleteBackUpSave(worldName);
        foreach (string roleId in DecidedFolders(Roles)) MoveFiles(Roles, roleId, ArchiveFolder.OfRole(roleId));
        ArchiveFolder.Delete(Decided);
    }

    static void MoveWorlds()
    {
        foreach (string worldName in DecidedFolders(Worlds)) MoveFiles(Worlds, worldName, ArchiveFolder.OfWorld(worldName));
    }

    static string[] DecidedFolders(string kind) => ArchiveFolder.NamesIn(Path.Combine(Decided, kind));

    static void MoveFiles(string kind, string folderName, string home)
    {
        Directory.CreateDirectory(home);
        foreach (var file in new DirectoryInfo(Path.Combine(Decided, kind, folderName)).GetFiles())
            SafeFile.Replace(file.FullName, Path.Combine(home, file.Name));
        ArchiveFolder.Flush(home);
    }

    void WriteBeside()
    {
        ArchiveFolder.Delete(Undecided);
        try
        {
            foreach (var write in writers) write();
            foreach (var stream in streams) stream.Flush(flushToDisk: true);
        }
        finally
        {
            foreach (var stream in streams) stream.Dispose();
        }
    }

    FileStream OpenWorldFile(string savName) => Open(Worlds, worldName!, savName);

    FileStream Open(string kind, string folderName, string savName)
    {
        string folder = Directory.CreateDirectory(ArchiveFolder.Below(Path.Combine(Undecided, kind), folderName)).FullName;

        // Without a buffer, closing has nothing left to write and cannot fail.
        streams.Add(new(Path.Combine(folder, savName), FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0));
        return streams[^1];
    }
}
