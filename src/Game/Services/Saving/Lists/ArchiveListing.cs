using Engine.Storage;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>The archive as the lists see it: whatever the disk answers, they go on.</summary>
static class ArchiveListing
{
    const string DeletingFails = "删除存档失败: ";

    /// <summary>Deleting takes many steps, so a folder first comes here: the lists never see the half of one.</summary>
    static string Deleted => Path.Combine(SaveConst.archivePath, "Deleted");

    /// <param name="complaint">What the log says before the reason, when the folder cannot be read.</param>
    public static string[] Folders(string parent, string complaint) => Attempt<string[]>(complaint, fallback: [], () =>
    {
        ThornveilLoadSystem.TryRecoverArchive();
        TryClearDeleted();
        return ArchiveFolder.SavesIn(parent);
    });

    public static bool TryDelete(string folder) => Attempt(DeletingFails, fallback: false, () =>
    {
        // What an interrupted save has left would otherwise bring the folder back.
        if (!ThornveilLoadSystem.TryRecoverArchive() || !TryClearDeleted()) return false;
        if (Directory.Exists(folder)) ArchiveFolder.Rename(folder, Deleted);
        TryClearDeleted();
        return true;
    });

    static bool TryClearDeleted() => Attempt(DeletingFails, fallback: false, () =>
    {
        ArchiveFolder.Delete(Deleted);
        return true;
    });

    static T Attempt<T>(string complaint, T fallback, Func<T> work)
    {
        try
        {
            return work();
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Debug.LogError(complaint + e.Message);
            return fallback;
        }
    }
}
