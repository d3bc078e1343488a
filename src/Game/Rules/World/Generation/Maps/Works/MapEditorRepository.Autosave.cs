namespace Thornveil.MapEditor;

// An automatic save is a package in the form of a folder, beside the work and not instead of it.
public sealed partial class MapEditorRepository
{
    const string AutosaveName = "autosave";

    /// <summary>The document stays unsaved. The last automatic save goes only once the new one has been read back.</summary>
    public void SaveAutosave(MapDocument document)
    {
        ArgumentNullException.ThrowIfNull(document);
        string folder = AutosaveFolder(document.Manifest.workGuid), staging = folder + Temporary;
        DeleteFolder(staging);
        MapPackageCodec.WriteToDirectory(document, staging);
        MapPackageCodec.ReadFromDirectory(staging);

        // Deleting a folder takes several steps, so the old one is moved aside whole.
        DeleteFolder(folder + Backup);
        if (Directory.Exists(folder)) Directory.Move(folder, folder + Backup);
        Directory.Move(staging, folder);
        DeleteFolder(folder + Backup);
    }

    public bool HasNewerAutosave(string workGuid)
    {
        ValidateGuid(workGuid);
        if (AutosaveManifestOf(workGuid) is not { } autosave) return false;
        return !TryGetPackagePath(workGuid, out string? package)
            || ManifestOf(package).modifiedUtcTicks < autosave.modifiedUtcTicks;
    }

    /// <summary>The works as they would open, newest first.</summary>
    public List<MapPackageManifest> ListLatest() =>
    [
        .. from package in ListWorks()
           let autosave = AutosaveManifestOf(package.workGuid)
           let latest = autosave?.modifiedUtcTicks > package.modifiedUtcTicks ? autosave : package
           orderby latest.modifiedUtcTicks descending
           select latest,
    ];

    public MapDocument LoadAutosave(string workGuid)
    {
        var document = MapPackageCodec.ReadFromDirectory(AutosaveFolder(workGuid));
        if (TryGetPackagePath(workGuid, out string? package))
            document.Manifest.packageFileName = Path.GetFileNameWithoutExtension(package);
        return document;
    }

    /// <summary>Null when there is none that can be read.</summary>
    MapPackageManifest? AutosaveManifestOf(string workGuid)
    {
        return Attempt.TryRead(Read, out var manifest, out _) ? manifest : null;

        MapPackageManifest Read() =>
            ManifestFile.Parse(File.ReadAllBytes(Path.Combine(AutosaveFolder(workGuid), MapPackageCodec.ManifestFileName)));
    }

    void RecoverInterruptedAutosaves()
    {
        foreach (string folder in Directory.GetDirectories(autosaveRoot).Select(work => Path.Combine(work, AutosaveName)))
            if (!Directory.Exists(folder) && Directory.Exists(folder + Backup)) Directory.Move(folder + Backup, folder);
    }

    string AutosaveFolder(string workGuid)
    {
        ValidateGuid(workGuid);
        return Path.Combine(autosaveRoot, workGuid, AutosaveName);
    }
}
