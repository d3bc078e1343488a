using Engine.Storage;

namespace Thornveil;

/// <summary>
/// Changes a world and a character together or not at all. The new files, and a copy of the world as it was, are written into
/// one folder that is laid out like the archive. Its name is the state: one rename decides the save. Then its files are moved
/// into place. Whenever the game dies, <see cref="Recover"/> finishes what was decided, and drops what was not.
/// </summary>
sealed partial class SaveTransaction : IDisposable
{
    /// <summary>In words for the player.</summary>
    public const string Broken = "无法恢复被中断的存档";

    const string Worlds = "World", Roles = "Player", BackUps = "BackUp", Copying = "Copying";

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
            if (IsBroken(worldName)) throw new IOException(Broken);
            backingUp = Task.Run(BackUp);
        }
        isAnyRunning = true;
    }

    /// <summary>While it exists, the save has touched nothing outside it.</summary>
    static string Undecided => Path.Combine(SaveConst.archivePath, "Saving");
    static string Decided => Path.Combine(SaveConst.archivePath, "Saved");

    public void AddCells(CellSnapshot cells) => writers.Add(() => new CellWriter(cells).Write(OpenWorldFile));

    public void AddWorldFile(string savName, byte[] bytes) => writers.Add(() => OpenWorldFile(savName).Write(bytes));

    public void AddRoleFile(long roleId, string savName, byte[] bytes) =>
        writers.Add(() => Open(Roles, $"{roleId}", savName).Write(bytes));

    /// <summary>All the writing happens here, so it is best called on a worker thread.</summary>
    public void Commit()
    {
        WriteBeside();
        backingUp.GetAwaiter().GetResult();
        lock (moving)
        {
            DataFolder.CheckPlaceOf(SaveConst.archivePath);
            foreach (string folder in FoldersIn(Undecided, Worlds).Concat(FoldersIn(Undecided, Roles)))
                Delivery.MakeRoomIn(HomeOf(folder));
            ArchiveFolder.Rename(Undecided, Decided);
            try
            {
                MoveIntoPlace();
            }
            catch when (worldName is not null && !Directory.Exists(Decided))
            {
                WorldBackUp.BackUpLoad(worldName, isUntouched: true);
                throw;
            }
        }
    }

    public void Dispose()
    {
        Task.WaitAny(backingUp);
        isAnyRunning = false;
        try
        {
            DropUndecided();
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            // The next save begins by deleting them.
        }
    }

    /// <summary>
    /// Puts right what a failed or interrupted save has left. A world for which that fails keeps its backup, and nobody else
    /// suffers.
    /// </summary>
    public static void Recover()
    {
        lock (moving)
        {
            if (isAnyRunning) return;
            DataFolder.CheckPlaceOf(SaveConst.archivePath);
            foreach (string stage in (string[])[Undecided, Decided])
                if (Directory.Exists(stage) && !WasLeftBySave(stage)) WorldBackUp.PutAside(stage);
            DropUndecided();
            try
            {
                MoveIntoPlace();
            }
            catch (Exception e) when (SafeFile.IsFailure(e) && !Directory.Exists(Decided))
            {
                Debug.LogError($"[SaveTransaction] {e.Message}");
            }
            foreach (string worldName in ArchiveFolder.NamesIn(SaveConst.backUpFolderPath)) TryRestore(worldName);
        }
    }

    /// <summary>Some of its files may be those of a save that has failed, and its backup cannot be put back.</summary>
    public static bool IsBroken(string worldName) =>
        !isAnyRunning && ArchiveFolder.NamesIn(SaveConst.backUpFolderPath).Contains(worldName);

    static void TryRestore(string worldName)
    {
        try
        {
            WorldBackUp.BackUpLoad(worldName);
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Log.ErrorOnce($"[SaveTransaction] 「{worldName}」{Broken}: {e.Message}");
        }
    }

    /// <summary>
    /// It gets its name only when all of it is on the disk. That of a world without a folder is empty, but it still tells a save
    /// from somebody's copy.
    /// </summary>
    void BackUp()
    {
        string unfinished = Directory.CreateDirectory(Path.Combine(Undecided, Copying)).FullName;
        Delivery.CopyThrough(WorldBackUp.FilesIn(ArchiveFolder.OfWorld(worldName!)), unfinished);
        ArchiveFolder.Rename(unfinished, Path.Combine(Undecided, BackUps, worldName!));
    }

    /// <summary>
    /// Nothing outside was touched, so the backup would only replace what the player has put there since: unless the world was
    /// lost together with the game.
    /// </summary>
    static void DropUndecided()
    {
        foreach (string backUp in FoldersIn(Undecided, BackUps).Where(WorldBackUp.HoldsLostFiles)) WorldBackUp.Keep(backUp);
        ArchiveFolder.Delete(Undecided);
    }

    /// <summary>
    /// Every step here may be the last before a crash, and all can be taken again. Each is on the disk
    /// before the next begins, or a power cut could bring the backup back and lose the decision.
    /// </summary>
    static void MoveIntoPlace()
    {
        Array.ForEach(FoldersIn(Decided, BackUps), WorldBackUp.Keep);
        string[] worlds = FoldersIn(Decided, Worlds), backUps = [.. worlds.Select(WorldBackUp.Of)];
        try
        {
            Array.ForEach(worlds, MoveWorld);
        }
        catch when (backUps.All(WorldBackUp.HoldsWorld))
        {
            // The decision is taken back: the character is still the old one, and the backup holds the world that goes with him.
            ArchiveFolder.Delete(Decided);
            throw;
        }
        catch when (worlds.All(WorldBackUp.HoldsWorld))
        {
            // The first save of a new world has none before it to go back to. It waits, and keeps nobody from the other worlds.
            Array.ForEach(worlds, WorldBackUp.Keep);
            MoveRoles();
            throw;
        }
        Array.ForEach(backUps, ArchiveFolder.Delete);
        MoveRoles();
    }

    static void MoveRoles()
    {
        foreach (string role in FoldersIn(Decided, Roles)) Delivery.Move(role, HomeOf(role));
        ArchiveFolder.Delete(Decided);
    }

    /// <summary>Unless the player has put another whole copy there since the game died. Then this one is kept aside.</summary>
    /// <exception cref="IOException">Among others: what had been moved was lost together with the game.</exception>
    static void MoveWorld(string pending)
    {
        string home = HomeOf(pending), backUp = WorldBackUp.Of(pending);
        bool canTell = WorldFiles.IsOfSave(pending) && WorldFiles.IsOfSave(home);
        if (canTell && !HasRecordOf(pending, home))
        {
            if (!HasRecordOf(backUp, home) && WorldBackUp.HoldsWorld(home))
            {
                WorldBackUp.PutAside(pending);
                return;
            }

            // The record arrives first. So if files are gone from here, it did arrive, and a copy of the save before replaced it.
            bool hasBegun = !WorldBackUp.HoldsWorld(pending);
            if (hasBegun && WorldBackUp.HoldsWorld(backUp)) throw new IOException($"{home}: has been restored.");
        }
        Delivery.Move(pending, home);
        if (!WorldBackUp.HoldsWorld(home) && WorldBackUp.HoldsWorld(backUp)) throw new IOException($"{home}: has lost files.");
    }

    static bool HasRecordOf(string folder, string home) =>
        WorldBackUp.AreSame(Path.Combine(folder, SaveConst.worldSavName), Path.Combine(home, SaveConst.worldSavName));

    static string HomeOf(string folder) =>
        Path.Combine(SaveConst.archivePath, Path.GetFileName(Path.GetDirectoryName(folder)!), Path.GetFileName(folder));

    static string[] FoldersIn(string stage, string kind) => [.. ArchiveFolder.In(Path.Combine(stage, kind))];

    void WriteBeside()
    {
        try
        {
            foreach (var write in writers) write();
            foreach (var stream in streams) SafeFile.Flush(stream);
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
