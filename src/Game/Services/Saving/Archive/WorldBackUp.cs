using Engine.Storage;
using ThornveilWorldSystem;
using static Thornveil.SaveConst;

namespace Thornveil;

/// <summary>
/// What lies in the folder for backups belongs in the world of that name, and is not there yet. Whatever else lies in a
/// world's folder is the player's: it is neither copied nor touched.
/// </summary>
static class WorldBackUp
{
    static IEnumerable<string> OwnFiles =>
        [.. ThornveilLoadSystem.RequiredWorldSaveFilesForLoad, weatherSavName, playerMadeSavName];

    /// <summary>For the world's folder or any other that has its name.</summary>
    public static string Of(string folder) => Path.Combine(backUpFolderPath, Path.GetFileName(folder));

    public static bool HoldsWorld(string folder) => !ThornveilLoadSystem.MissingFilesIn(folder).Any();

    /// <summary>The world of the same name lacks files that are in this folder.</summary>
    public static bool HoldsLostFiles(string folder) =>
        ThornveilLoadSystem.MissingFilesIn(ArchiveFolder.OfWorld(Path.GetFileName(folder)))
            .Any(file => File.Exists(Path.Combine(folder, Path.GetFileName(file))));

    /// <summary>These files wait in the place of the backup until they are put into the world of that name.</summary>
    public static void Keep(string folder)
    {
        ArchiveFolder.Delete(Of(folder));
        ArchiveFolder.Rename(folder, Of(folder));
    }

    /// <summary>
    /// A fragment, as earlier versions left them when they were killed, never replaces a world. Until the last step the backup
    /// stays, so this can be begun again.
    /// </summary>
    /// <param name="isUntouched">Nobody can have put files into either folder since the save.</param>
    public static void BackUpLoad(string worldName, bool isUntouched = false)
    {
        string home = ArchiveFolder.OfWorld(worldName), backUp = Of(home);
        bool wasOwed = (HoldsWorld(backUp) || HoldsLostFiles(backUp)) && TryPutBack(backUp, home, isUntouched);
        if (wasOwed || isUntouched) ArchiveFolder.Delete(backUp);
        else if (Directory.Exists(home)) PutAside(backUp);
    }

    /// <summary>For a copy that somebody keeps under a name that saves need. One folder deeper it is in nobody's way.</summary>
    public static void PutAside(string folder) => ArchiveFolder.Rename(folder,
        Path.Combine(backUpFolderPath, $"{DateTime.Now:yyyyMMdd-HHmmss-fff}", Path.GetFileName(folder)));

    public static bool AreSame(string backUp, string file) =>
        ArchiveFile.Read(backUp) is { } bytes
            ? ArchiveFile.TryRead(file) is { } now && now.SequenceEqual(bytes)
            : !File.Exists(file);

    public static IEnumerable<FileInfo> FilesIn(string folder) =>
        OwnFiles.Select(name => new FileInfo(Path.Combine(folder, name))).Where(file => file.Exists);

    /// <summary>
    /// False when the world has all of the game's files. Earlier versions also took the player's own away. They come back where
    /// nothing has replaced them.
    /// </summary>
    static bool TryPutBack(string backUp, string home, bool isUntouched)
    {
        string[] changed = [.. FilesIn(home).Select(file => file.Name)
            .Where(name => !AreSame(Path.Combine(backUp, name), Path.Combine(home, name)))];
        FileInfo[] wanted = [.. new DirectoryInfo(backUp).GetFiles()
            .Where(file => changed.Contains(file.Name) || !File.Exists(Path.Combine(home, file.Name)))];
        if (changed is [] && wanted is []) return false;

        Delivery.MakeRoomIn(home);
        string? keptIn = changed is [] || isUntouched ? null : SaveDamage.Copy(home, backUp);
        Delivery.Copy(wanted, home);
        foreach (string name in changed.Where(name => !File.Exists(Path.Combine(backUp, name))))
            SafeFile.Delete(Path.Combine(home, name));
        if (keptIn is not null) SaveDamage.NoteReplaced(Path.GetFileName(home), keptIn);
        return changed is not [] || wanted.Any(file => OwnFiles.Contains(file.Name));
    }
}
