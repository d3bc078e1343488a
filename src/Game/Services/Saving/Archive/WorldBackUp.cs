using Engine.Storage;
using ThornveilWorldSystem;
using static Thornveil.SaveConst;

namespace Thornveil;

/// <summary>
/// The copy of a world's files that is taken when a save starts and deleted when it has ended well. One that is found
/// later takes their place. Whatever else lies in the folder is the player's: it is neither copied nor touched.
/// </summary>
static class WorldBackUp
{
    static string Unfinished => Path.Combine(archivePath, "Copying");

    static IEnumerable<string> OwnFiles =>
        [.. ThornveilLoadSystem.RequiredWorldSaveFilesForLoad, weatherSavName, playerMadeSavName];

    public static string FolderOf(string worldName) => ArchiveFolder.Below(backUpFolderPath, worldName);

    /// <summary>It gets its name only when all of it is on the disk. A world that has no folder yet gets none.</summary>
    public static void BackUpSave(string worldName)
    {
        string home = ArchiveFolder.OfWorld(worldName);
        if (!Directory.Exists(home)) return;

        DeleteUnfinished();
        Directory.CreateDirectory(Unfinished);
        Delivery.CopyThrough(FilesIn(home), Unfinished);
        ArchiveFolder.Rename(Unfinished, FolderOf(worldName));
    }

    public static void DeleteUnfinished() => ArchiveFolder.Delete(Unfinished);

    public static void DeleteBackUpSave(string worldName) => ArchiveFolder.Delete(FolderOf(worldName));

    public static bool Exists(string worldName) => Directory.Exists(FolderOf(worldName));

    public static bool IsWhole(string worldName) => HoldsWorld(FolderOf(worldName));

    public static bool HoldsWorld(string folder) => !ThornveilLoadSystem.MissingFilesIn(folder).Any();

    /// <summary>Files that cannot be put into the world's folder now wait in the place of its backup.</summary>
    public static void Replace(string worldName, string folder)
    {
        DeleteBackUpSave(worldName);
        ArchiveFolder.Rename(folder, FolderOf(worldName));
    }

    /// <summary>A fragment never replaces a world. Until the last step the backup stays, so this can be begun again.</summary>
    /// <param name="keepsReplaced">Somebody may have put files there since the save.</param>
    public static void BackUpLoad(string worldName, bool keepsReplaced = true)
    {
        string home = ArchiveFolder.OfWorld(worldName);
        if (IsWhole(worldName) || !Directory.Exists(home)) PutBack(FolderOf(worldName), home, keepsReplaced);
        DeleteBackUpSave(worldName);
    }

    static void PutBack(string backUp, string home, bool keepsReplaced)
    {
        string[] changed = [.. OwnFiles.Where(name => !AreSame(Path.Combine(backUp, name), Path.Combine(home, name)))];
        if (changed is []) return;

        Delivery.Check(home);
        string? keptIn = keepsReplaced && FilesIn(home).Any() ? SaveDamage.Copy(home) : null;
        Delivery.Copy(FilesIn(backUp).Where(file => changed.Contains(file.Name)), home);
        foreach (string name in changed.Where(name => !File.Exists(Path.Combine(backUp, name))))
            SafeFile.Delete(Path.Combine(home, name));
        if (keptIn is not null) SaveDamage.NoteReplaced(Path.GetFileName(home), keptIn);
    }

    public static bool AreSame(string backUp, string file) =>
        SaveFile.Read(backUp) is { } bytes ? SaveFile.TryRead(file) is { } now && now.SequenceEqual(bytes) : !File.Exists(file);

    static IEnumerable<FileInfo> FilesIn(string folder) =>
        OwnFiles.Select(name => new FileInfo(Path.Combine(folder, name))).Where(file => file.Exists);
}
