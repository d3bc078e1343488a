using System.Diagnostics.CodeAnalysis;
using Engine.Hosting;
using Engine.Storage;
using static Thornveil.MapEditor.MapEditorConstants;

namespace Thornveil.MapEditor;

/// <summary>
/// The player's maps on this device: a package, an automatic save and a thumbnail for each work. A work is known by
/// its guid, not by its file name, and the folders are the only record: there is no index that could go stale.
/// </summary>
public sealed partial class MapEditorRepository
{
    const string PackageExtension = ".bytes";

    readonly string autosaveRoot = FolderOf(AutosavesFolderName);
    readonly string thumbnailRoot = FolderOf(ThumbnailsFolderName);

    /// <summary>
    /// The package of the work that is open, as it was last read or written. A friend's may be copied over it meanwhile.
    /// </summary>
    MapPackageManifest? openPackage;

    public MapEditorRepository(string? packagesRoot = null)
    {
        PackagesRoot = string.IsNullOrEmpty(packagesRoot) ? GetDefaultPackagesRoot() : packagesRoot;
        foreach (string folder in new[] { PackagesRoot, autosaveRoot, thumbnailRoot }) Directory.CreateDirectory(folder);
        RecoverInterruptedSaves();
        RecoverInterruptedAutosaves();
    }

    public string PackagesRoot { get; }

    public static string GetDefaultPackagesRoot() => FolderOf(ExportsFolderName);

    /// <summary>
    /// Newest first. Of two that are the same, the copy comes last: its file is not named after the work, or has a longer name.
    /// </summary>
    public List<MapPackageManifest> ListWorks()
    {
        var works = new List<MapPackageManifest>();
        foreach (string path in FilesEndingIn(PackageExtension).Where(MapPackageCodec.LooksLikeZipFile))
        {
            if (Attempt.TryRead(() => ManifestOf(path), out var manifest, out string error)) works.Add(manifest);
            else Log.WarningOnce($"[MapEditor] 跳过无法作为作品打开的发布包: {Path.GetFileName(path)}，{error}");
        }
        return
        [
            .. works.OrderByDescending(work => work.modifiedUtcTicks)
                .ThenBy(work => work.packageFileName != SanitizeFileName(work.displayName))
                .ThenBy(work => work.packageFileName.Length),
        ];
    }

    public bool TryGetPackagePath(string? workGuid, [NotNullWhen(true)] out string? packagePath)
    {
        var package = string.IsNullOrEmpty(workGuid) ? null : ListWorks().Find(work => work.workGuid == workGuid);
        packagePath = package is null ? null : PathOf(package);
        return package is not null;
    }

    public MapDocument Load(string workGuid)
    {
        if (!TryGetPackagePath(workGuid, out string? path)) throw new FileNotFoundException("未找到作品发布包", workGuid);
        var document = MapPackageCodec.ReadFromZipFile(path);
        document.Manifest.packageFileName = Path.GetFileNameWithoutExtension(path);
        return document;
    }

    /// <summary>The work as the player last saw it: an automatic save that goes beyond the package wins.</summary>
    public MapDocument LoadLatest(string workGuid)
    {
        openPackage = TryGetPackagePath(workGuid, out string? package) ? ManifestOf(package) : null;
        if (!HasNewerAutosave(workGuid) && !HasIllegibleAutosave(workGuid)) return Load(workGuid);
        if (Attempt.TryRead(() => LoadAutosave(workGuid), out var unsaved, out string damage)) return unsaved;

        var saved = Load(workGuid);
        Debug.LogWarning($"[MapEditor] 自动保存已损坏: {SafeFile.KeepAside(AutosaveFolder(workGuid))}: {damage}");
        MainThread.Post(() => TipsManager.GetInstance().AddTips("自动保存已损坏，打开的是上次保存的地图"));
        return saved;
    }

    public MapDocument Duplicate(string sourceGuid, string? newDisplayName = null) =>
        SaveCopy(LoadLatest(sourceGuid), newDisplayName);

    /// <summary>Unsaved work stays unsaved.</summary>
    public void Rename(string workGuid, string displayName)
    {
        var work = LoadLatest(workGuid);
        work.Manifest.displayName = displayName;
        if (HasNewerAutosave(workGuid)) SaveAutosave(work);
        else Save(work);
    }

    public void Delete(string workGuid)
    {
        ValidateGuid(workGuid);
        if (TryGetPackagePath(workGuid, out string? path))
        {
            DeleteCompanions(path);
            SafeFile.Delete(path);
        }
        SafeFile.DeleteFolder(Path.Combine(autosaveRoot, workGuid));
        SafeFile.Delete(GetThumbnailPath(workGuid));
    }

    public string GetPackagePath(string packageFileName) => SanitizeFileName(packageFileName) is { Length: > 0 } name
        ? Path.Combine(PackagesRoot, name + PackageExtension)
        : throw new ArgumentException("非法发布包文件名", nameof(packageFileName));

    public string GetThumbnailPath(string workGuid)
    {
        ValidateGuid(workGuid);
        return Path.Combine(thumbnailRoot, workGuid + ".png");
    }

    public static string SanitizeFileName(string? displayName)
    {
        string name = string.Join('_', (displayName ?? "").Split(Path.GetInvalidFileNameChars())).Trim();
        while (name.EndsWith('.')) name = name[..^1].TrimEnd();
        return name;
    }

    /// <summary>A stranger's manifest can hold any text as its guid, and the guid becomes the name of a folder.</summary>
    public static void ValidateGuid(string? workGuid)
    {
        if (string.IsNullOrEmpty(workGuid) || workGuid.Contains("..") || workGuid.Trim('.', ' ') == ""
            || workGuid.IndexOfAny([.. Path.GetInvalidFileNameChars(), '/', '\\']) >= 0)
            throw new ArgumentException("非法作品 GUID", nameof(workGuid));
    }

    MapDocument SaveCopy(MapDocument source, string? newDisplayName = null)
    {
        string name = string.IsNullOrEmpty(newDisplayName) ? $"{source.Manifest.displayName} 副本" : newDisplayName;
        var copy = MapDocument.Create(name, source.Manifest.author, source.Manifest.workType, source.Width, source.Height);
        for (int index = 0; index < source.CellCount; index++) copy.SetCellByIndex(index, source.GetCellByIndex(index));
        copy.ReplaceSparseData(source.Extras.Values, source.MultiTiles.Values, source.Entities, source.Markers);
        Save(copy, MapThumbnailGenerator.GeneratePng(copy));
        return copy;
    }

    static string FolderOf(string name) => DataFolder.PathOf(Path.Combine(RootFolderName, name));

    string PathOf(MapPackageManifest package) => Path.Combine(PackagesRoot, package.packageFileName + PackageExtension);

    string[] FilesEndingIn(string ending) => Directory.Exists(PackagesRoot) ? Directory.GetFiles(PackagesRoot, "*" + ending) : [];

    static bool Holds(string path, string workGuid) =>
        Attempt.TryRead(() => ManifestOf(path), out var manifest, out _) && manifest.workGuid == workGuid;

    static MapPackageManifest ManifestOf(string path) =>
        MapPackageCodec.ReadManifestFromZipFile(path) with { packageFileName = Path.GetFileNameWithoutExtension(path) };
}
