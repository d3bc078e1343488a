using Engine.Storage;

namespace Thornveil.MapEditor;

// An automatic save is a package in the form of a folder, beside the work and not instead of it.
public sealed partial class MapEditorRepository
{
    const string AutosaveName = "autosave", Backup = ".bak";

    /// <summary>
    /// The manifest of the package that an automatic save goes beyond, kept in its folder. Clocks are set back and friends'
    /// clocks run ahead, so the time of a save does not tell which of two is newer.
    /// </summary>
    const string BaseFileName = "package.json";

    /// <summary>The document stays unsaved. The last automatic save goes only once the new one has been read back.</summary>
    public void SaveAutosave(MapDocument document)
    {
        ArgumentNullException.ThrowIfNull(document);
        DataFolder.CheckPlaceOf(PackagesRoot);
        string folder = AutosaveFolder(document.Manifest.workGuid), staging = folder + Temporary;
        SafeFile.DeleteFolder(staging);
        MapPackageCodec.WriteToDirectory(document, staging);
        MapPackageCodec.ReadFromDirectory(staging);
        if (openPackage?.workGuid == document.Manifest.workGuid)
            SafeFile.WriteThrough(Path.Combine(staging, BaseFileName), file => file.Write(ManifestFile.Write(openPackage)));

        // Deleting a folder takes several steps, so the old one is moved aside whole.
        SettleAutosave(folder);
        if (Directory.Exists(folder)) SafeFile.Rename(folder, folder + Backup);
        SafeFile.Rename(staging, folder);
        SafeFile.DeleteFolder(folder + Backup);
    }

    public bool HasNewerAutosave(string workGuid)
    {
        ValidateGuid(workGuid);
        return TryGetPackagePath(workGuid, out string? package)
            ? AutosaveBeyond(ManifestOf(package)) is not null
            : ReadAutosaved(workGuid, MapPackageCodec.ManifestFileName) is not null;
    }

    /// <summary>The works as they would open, newest first.</summary>
    public List<MapPackageManifest> ListLatest() =>
        [.. ListWorks().Select(work => AutosaveBeyond(work) ?? work).OrderByDescending(work => work.modifiedUtcTicks)];

    public MapDocument LoadAutosave(string workGuid)
    {
        var document = MapPackageCodec.ReadFromDirectory(AutosaveFolder(workGuid));
        if (TryGetPackagePath(workGuid, out string? package))
            document.Manifest.packageFileName = Path.GetFileNameWithoutExtension(package);
        return document;
    }

    /// <summary>Null when the package has all that was done. Automatic saves of earlier versions tell only their time.</summary>
    MapPackageManifest? AutosaveBeyond(MapPackageManifest package)
    {
        if (ReadAutosaved(package.workGuid, MapPackageCodec.ManifestFileName) is not { } autosave) return null;
        bool isNewer = ReadAutosaved(package.workGuid, BaseFileName) is { } before
            ? HaveSameContent(before, package)
            : autosave.modifiedUtcTicks > package.modifiedUtcTicks;
        return isNewer ? autosave : null;
    }

    /// <summary>Its manifest is damaged, so nothing tells whether it goes beyond the package.</summary>
    bool HasIllegibleAutosave(string workGuid) =>
        File.Exists(Path.Combine(AutosaveFolder(workGuid), MapPackageCodec.ManifestFileName))
        && ReadAutosaved(workGuid, MapPackageCodec.ManifestFileName) is null;

    static bool HaveSameContent(MapPackageManifest one, MapPackageManifest other) =>
        one.cellsSha256 == other.cellsSha256 && one.objectsSha256 == other.objectsSha256;

    /// <summary>Null when there is none that can be read.</summary>
    MapPackageManifest? ReadAutosaved(string workGuid, string manifestName)
    {
        return Attempt.TryRead(Read, out var manifest, out _) ? manifest : null;

        MapPackageManifest Read() =>
            ManifestFile.Parse(File.ReadAllBytes(Path.Combine(AutosaveFolder(workGuid), manifestName)));
    }

    /// <summary>Unsaved work whose package was replaced, say by a friend's, becomes a work of its own.</summary>
    void SeparateAutosave(string workGuid)
    {
        if (ReadAutosaved(workGuid, BaseFileName) is null) return;
        if (!Attempt.TryRead(() => LoadAutosave(workGuid), out var unsaved, out _)) return;
        SaveCopy(unsaved);
        SafeFile.DeleteFolder(AutosaveFolder(workGuid));
    }

    void RecoverInterruptedAutosaves()
    {
        foreach (string work in Directory.GetDirectories(autosaveRoot)) SettleAutosave(Path.Combine(work, AutosaveName));
    }

    /// <summary>
    /// The one before the last is left by a save that was cut short. It takes the place of the last if that is missing, and
    /// goes otherwise, or it would come back once a manual save has removed the last.
    /// </summary>
    static void SettleAutosave(string folder)
    {
        if (!Directory.Exists(folder) && Directory.Exists(folder + Backup)) SafeFile.Rename(folder + Backup, folder);
        SafeFile.DeleteFolder(folder + Backup);
    }

    string AutosaveFolder(string workGuid)
    {
        ValidateGuid(workGuid);
        return Path.Combine(autosaveRoot, workGuid, AutosaveName);
    }
}
