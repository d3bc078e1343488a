using System.Text;
using Engine.Storage;

namespace Thornveil.MapEditor;

// Whenever a save is cut short, the next repository finds either the old work or the new one, and only one of them.
public sealed partial class MapEditorRepository
{
    /// <summary>The only endings that are ours to delete: ".bak" or " (2)" is what a player calls a copy of his own.</summary>
    const string Temporary = ".tmp", Meta = ".meta";

    /// <summary>Systems allow 255, of which these endings and a number take some.</summary>
    const int LongestNameInBytes = 235;

    public void Save(MapDocument document, byte[]? thumbnailPng = null)
    {
        ArgumentNullException.ThrowIfNull(document);
        DataFolder.CheckPlaceOf(PackagesRoot);
        SpareReplacements(document.Manifest.workGuid);
        var (target, steps) = PlanSave(document);
        try
        {
            foreach (var step in steps) step();
            SafeFile.FlushFolder(PackagesRoot);
        }
        catch
        {
            SafeFile.Delete(target + Temporary);
            throw;
        }

        document.Manifest.packageFileName = Path.GetFileNameWithoutExtension(target);
        document.ClearDirty();
        openPackage = document.Manifest with { };
        SafeFile.DeleteFolder(AutosaveFolder(document.Manifest.workGuid));
        if (thumbnailPng is { Length: > 0 }) File.WriteAllBytes(GetThumbnailPath(document.Manifest.workGuid), thumbnailPng);
        Debug.Log($"[MapEditor] 已覆盖发布包: {target}");
    }

    /// <summary>Saves the work and tells where its package lies.</summary>
    public string ExportNamedBytes(MapDocument document)
    {
        Save(document);
        return GetPackagePath(document.Manifest.packageFileName);
    }

    /// <summary>
    /// A package that was copied by hand, or came back from a friend, has the guid of another. It gets one of its own, because
    /// opening, saving and deleting would take either of the two. Unsaved work stays with the package that it goes beyond.
    /// </summary>
    public void SeparateCopies()
    {
        foreach (var packages in ListWorks().GroupBy(work => work.workGuid))
        {
            var unfinished = packages.FirstOrDefault(package => AutosaveBeyond(package) is not null);
            foreach (var copy in packages.Except([unfinished ?? packages.First()])) GiveOwnGuid(copy);
            if (unfinished is null) SeparateAutosave(packages.Key);
        }
    }

    /// <summary>The save as a list of steps, so that a test can stop after each of them.</summary>
    internal (string Target, Action[] Steps) PlanSave(MapDocument document)
    {
        ValidateGuid(document.Manifest.workGuid);
        string workGuid = document.Manifest.workGuid;
        string? previous = PackageOf(workGuid);
        string target = PathFor(document.Manifest, previous), temporary = target + Temporary;

        return (target,
        [
            () => RenamePackage(previous, target, workGuid),
            () => MapPackageCodec.WriteToZipFile(document, temporary),
            () => RequireSameSize(MapPackageCodec.ReadFromZipFile(temporary), document),
            () => OutdateAutosave(workGuid),
            () => SafeFile.Replace(temporary, target),
        ]);
    }

    /// <summary>The open work's is known by its name: whatever else has the guid is a copy that the player keeps.</summary>
    string? PackageOf(string workGuid)
    {
        if (openPackage?.workGuid == workGuid) return PathOf(openPackage);
        return TryGetPackagePath(workGuid, out string? found) ? found : null;
    }

    /// <summary>What has come in place of the open package, or beside it, would be overwritten.</summary>
    void SpareReplacements(string workGuid)
    {
        if (openPackage?.workGuid != workGuid) return;
        foreach (var package in ListWorks().Where(work => work.workGuid == workGuid && !HaveSameContent(work, openPackage)))
            GiveOwnGuid(package);
    }

    void GiveOwnGuid(MapPackageManifest copy)
    {
        string path = PathOf(copy);
        if (!Attempt.TryRead(() => MapPackageCodec.ReadFromZipFile(path), out var document, out _)) return;
        document.Manifest.workGuid = MapDocument.NewGuid();
        MapPackageCodec.WriteToZipFile(document, path + Temporary, isEdited: false);
        SafeFile.Replace(path + Temporary, path);
        File.WriteAllBytes(GetThumbnailPath(document.Manifest.workGuid), MapThumbnailGenerator.GeneratePng(document));
    }

    /// <summary>A save replaces no package but its own. A name that is taken gets a number: "Castle 2", "Castle 3".</summary>
    string PathFor(MapPackageManifest work, string? previous)
    {
        string?[] wishes = [work.packageFileName, Path.GetFileNameWithoutExtension(previous), work.displayName, work.workGuid];
        string name = wishes.Select(SanitizeFileName).First(CanNameFile);
        string path = GetPackagePath(name);
        for (int number = 2; Path.Exists(path) && !(path == previous && Holds(path, work.workGuid)); number++)
            path = GetPackagePath($"{name} {number}");
        return path;
    }

    static bool CanNameFile(string name) => Encoding.UTF8.GetByteCount(name) is > 0 and <= LongestNameInBytes;

    /// <summary>The old package takes the new name first; deleting it last could leave the work there twice.</summary>
    static void RenamePackage(string? previous, string target, string workGuid)
    {
        if (previous is null || previous == target || !Holds(previous, workGuid)) return;
        DeleteCompanions(previous);
        SafeFile.Rename(previous, target);
    }

    /// <summary>A temporary file left behind would bring its package back at the next recovery.</summary>
    static void DeleteCompanions(string package)
    {
        foreach (string ending in new[] { Temporary, Meta }) SafeFile.Delete(package + ending);
    }

    /// <summary>
    /// The automatic save is about to be outdated. One that is left behind by a kill must not pass for the unsaved work of a
    /// package that was replaced.
    /// </summary>
    void OutdateAutosave(string workGuid)
    {
        string autosave = AutosaveFolder(workGuid);
        SettleAutosave(autosave);
        if (Directory.Exists(autosave)) SafeFile.Delete(Path.Combine(autosave, BaseFileName));
    }

    static void RequireSameSize(MapDocument written, MapDocument document)
    {
        if (written.Width != document.Width || written.Height != document.Height)
            throw new InvalidDataException("保存后读回校验尺寸不一致");
    }

    /// <summary>Earlier versions moved the old package to ".bak" until the new one had its name.</summary>
    void RecoverInterruptedSaves()
    {
        foreach (string backup in FilesEndingIn(PackageExtension + Backup)) Reinstate(backup, "无法恢复备份");

        foreach (string temporary in FilesEndingIn(PackageExtension + Temporary))
        {
            Reinstate(temporary, "删除损坏的临时保存");
            SafeFile.Delete(temporary);
        }
    }

    /// <summary>A leftover that is whole takes the place of its package, if that is missing.</summary>
    static void Reinstate(string leftover, string whenDamaged)
    {
        string target = Path.ChangeExtension(leftover, null);
        if (File.Exists(target)) return;
        if (Attempt.TryRead(() => MapPackageCodec.ReadFromZipFile(leftover), out _, out string error))
            SafeFile.Rename(leftover, target);
        else Debug.LogWarning($"[MapEditor] {whenDamaged} {leftover}: {error}");
    }
}
