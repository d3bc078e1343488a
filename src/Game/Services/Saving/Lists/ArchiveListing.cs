using Engine.Storage;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>The archive as the lists see it: whatever the disk answers, they go on.</summary>
static class ArchiveListing
{
    public static string[] Folders(string parent) => Attempt<string[]>(fallback: [], () =>
    {
        ThornveilLoadSystem.TryRecoverArchive();
        return ArchiveFolder.NamesIn(parent);
    });

    public static bool TryDelete(string folder) => Attempt(fallback: false, () =>
    {
        // What an interrupted save has left would otherwise bring the folder back.
        if (!ThornveilLoadSystem.TryRecoverArchive()) return false;
        ArchiveFolder.Delete(folder);
        return true;
    });

    static T Attempt<T>(T fallback, Func<T> work)
    {
        try
        {
            return work();
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Debug.LogWarning($"[ArchiveListing] {e.Message}");
            return fallback;
        }
    }
}
