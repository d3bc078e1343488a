using System.Collections;
using Engine.Scene;
using Engine.Storage;

namespace Thornveil;

/// <summary>
/// What was found damaged on the way into a world. Nothing on the disk changes until the entry is certain; then each
/// folder concerned is copied whole, because a sound file may mean nothing without its damaged neighbour.
/// </summary>
public static class SaveDamage
{
    [ResetWithGame] static readonly SortedSet<string> damaged = [];
    [ResetWithGame] static readonly List<string> untold = [];

    /// <summary>Outside the archive, so that no save or upload carries it along.</summary>
    public static string Folder => DataFolder.PathOf("Damaged");

    /// <summary>One alert after the other, as two would not fit into one; nothing when all was sound.</summary>
    public static void TellPlayer()
    {
        MonoLinker.Instance.StartRoutine(Steps());

        static IEnumerator Steps()
        {
            while (untold is [var next, ..])
            {
                untold.RemoveAt(0);
                TipsManager.GetInstance().Alert(next, onClickCallBack: null);
                yield return Wait.Until(() => Facade.Instance.ViewCore.GetActiveView(ViewName.PanelAlert) is null);
            }
        }
    }

    /// <summary>Forgets what the lists of worlds and characters have come across.</summary>
    internal static void BeginEntry() => damaged.Clear();

    internal static void Note(string path)
    {
        if (damaged.Add(path)) Debug.LogError($"[ThornveilLoadSystem] 存档文件损坏，缺失的部分使用默认值: {path}");
    }

    internal static bool IsNoted(string path) => damaged.Contains(path);

    /// <summary>The game goes on with what it could mend, and its next save will write over the originals.</summary>
    internal static void KeepOriginals()
    {
        if (damaged.Count == 0) return;
        string names = string.Join("、", damaged.Select(Path.GetFileName));
        try
        {
            string keptIn = Copy([.. damaged.Select(path => Path.GetDirectoryName(path)!).Distinct()]);
            untold.Add($"存档有损坏（{names}），已尽量修复。原文件保存在：\n{keptIn}");
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Debug.LogError($"[ThornveilLoadSystem] 无法留下副本: {e.Message}");
            untold.Add($"存档有损坏（{names}），已尽量修复。原文件未能另存，下次存档会覆盖它。");
        }
        damaged.Clear();
    }

    /// <summary>The backup of an interrupted save has taken the place of what lay in the world's folder.</summary>
    internal static void NoteReplaced(string worldName, string keptIn) =>
        untold.Add($"「{worldName}」上次存档中断，已恢复到存档前的样子。被替换的文件保存在：\n{keptIn}");

    /// <summary>A file of the account. The next write gives it another name in the same folder.</summary>
    internal static void NoteUnreadable(string subject, string path) =>
        untold.Add($"{subject}存档无法读取，进度可能已丢失。原文件保留在：\n{Path.GetDirectoryName(path)}");

    /// <summary>The copy is named after the newest file, so entering again without a save makes no second one.</summary>
    internal static string Copy(params string[] folders)
    {
        var files = folders.Where(Directory.Exists).SelectMany(folder => new DirectoryInfo(folder).GetFiles("*.sav*")).ToList();
        var newest = files.Select(file => file.LastWriteTime).DefaultIfEmpty().Max();
        string keptIn = Path.Combine(Folder, $"{newest:yyyyMMdd-HHmmss-fff}");
        foreach (var file in files)
        {
            string copy = Path.Combine(keptIn, Path.GetRelativePath(SaveConst.archivePath, file.FullName));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);

            // What cannot be read can still be moved, and must not stay: every backup would stumble over it.
            if (ArchiveFile.TryRead(file.FullName) is { } bytes) SafeFile.Write(copy, bytes);
            else SafeFile.Replace(file.FullName, copy);
        }
        return keptIn;
    }
}
