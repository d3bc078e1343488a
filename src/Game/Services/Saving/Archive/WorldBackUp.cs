using Engine.Storage;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>
/// The copy of a world folder that is taken when a save starts and deleted when it has succeeded. One that is found
/// later takes the world's place.
/// </summary>
static class WorldBackUp
{
    static string Unfinished => Path.Combine(SaveConst.archivePath, "Copying");

    /// <summary>It gets its name only when all of it is on the disk. A world that has no folder yet gets none.</summary>
    public static void BackUpSave(string worldName)
    {
        var home = new DirectoryInfo(ArchiveFolder.OfWorld(worldName));
        if (!home.Exists) return;

        DeleteUnfinished();
        Directory.CreateDirectory(Unfinished);
        var copies = home.GetFiles().Select(file => file.CopyTo(Path.Combine(Unfinished, file.Name))).ToList();
        foreach (var copy in copies)
        {
            copy.IsReadOnly = false;
            SafeFile.Insist(copy.FullName, () => Flush(copy));
        }
        ArchiveFolder.Rename(Unfinished, FolderOf(worldName));
    }

    public static void DeleteUnfinished() => ArchiveFolder.Delete(Unfinished);

    public static void DeleteBackUpSave(string worldName) => ArchiveFolder.Delete(FolderOf(worldName));

    public static bool IsWhole(string worldName) => !ThornveilLoadSystem.MissingFilesIn(FolderOf(worldName)).Any();

    /// <summary>A fragment never replaces a world. Until the last step the backup stays, so this can be begun again.</summary>
    public static void BackUpLoad(string worldName)
    {
        string home = ArchiveFolder.OfWorld(worldName);
        if (IsWhole(worldName) || !Directory.Exists(home))
        {
            ArchiveFolder.Delete(home);
            ArchiveFolder.Rename(FolderOf(worldName), home);
        }
        else DeleteBackUpSave(worldName);
    }

    static void Flush(FileInfo file)
    {
        using var stream = file.OpenWrite();
        stream.Flush(flushToDisk: true);
    }

    static string FolderOf(string worldName) => ArchiveFolder.Below(SaveConst.backUpFolderPath, worldName);
}
