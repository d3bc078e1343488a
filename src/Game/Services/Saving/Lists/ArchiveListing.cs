using Engine.Storage;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>The archive as the lists see it: whatever the disk answers, they go on.</summary>
static class ArchiveListing
{
    /// <param name="complaint">What the log says before the reason, when the folder cannot be read.</param>
    public static string[] Folders(string parent, string complaint) => Attempt<string[]>(complaint, fallback: [], () =>
    {
        ThornveilLoadSystem.TryRecoverArchive();
        ArchiveFolder.ClearDeleted(parent);
        return ArchiveFolder.SavesIn(parent);
    });

    public static bool TryDelete(params string[] folders) => Attempt("删除存档失败: ", fallback: false, () =>
    {
        // What an interrupted save has left would otherwise bring the folder back.
        if (!ThornveilLoadSystem.TryRecoverArchive()) return false;
        Array.ForEach(folders, ArchiveFolder.Delete);
        return !folders.Any(ArchiveFolder.HoldsSave);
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
