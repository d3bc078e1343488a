using System.IO.Compression;
using Engine.Storage;
using ThornveilWorldSystem;
using static Thornveil.SaveConst;

namespace Thornveil;

/// <summary>The whole archive as one zip, to and from a server. Nothing is sent anywhere until an https address is set.</summary>
public static class ArchiveTransfer
{
    /// <summary>Posted after an import: whoever holds something of the archive in memory must read it again.</summary>
    public const string NOTI_ARCHIVE_REPLACED = nameof(NOTI_ARCHIVE_REPLACED);

    /// <summary>Holds both archives while one takes the place of the other.</summary>
    static string Import => DataFolder.PathOf(".import");
    static string Unpacked => Path.Combine(Import, "new");
    static string Replaced => Path.Combine(Import, "old");

    static string? Server =>
        Uri.TryCreate(AppData.gmUrl, UriKind.Absolute, out var address) && address.Scheme == Uri.UriSchemeHttps
            ? AppData.gmUrl.TrimEnd('/')
            : null;

    static Dictionary<string, string> Account => new() { ["act"] = AppData.channelUidChecked, ["channel"] = AppData.channel };

    public static void UpLoadSave()
    {
        if (Server is { } server && Pack() is { } zip)
            HttpUtil.UpLoadFile($"{server}/upload.php", archiveZipFileName, zip, Account, () => Tell("上传成功"), () => Tell("上传失败"));
        else Tell("上传失败");
    }

    public static void DownLoadSave()
    {
        if (Server is not { } server) Tell("下载失败");
        else HttpUtil.DownLoadFile($"{server}/download.php", new([new("file", archiveZipFileName), .. Account]),
            zip => Tell(TryImport(zip) ? "下载成功" : "下载失败"), () => Tell("下载失败"));
    }

    /// <summary>Null when there is no archive, or it cannot be read.</summary>
    public static byte[]? Pack(CompressionLevel level = CompressionLevel.SmallestSize)
    {
        World.Default?.FindSystem<ThornveilSaveSystem>()?.FinishNow();
        AccountFiles.Flush();
        try
        {
            using var zip = new MemoryStream();
            ZipFile.CreateFromDirectory(archivePath, zip, level, includeBaseDirectory: false);
            return zip.ToArray();
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Debug.LogWarning($"[ArchiveTransfer] {e.Message}");
            return null;
        }
    }

    /// <summary>
    /// Replaces the archive, but only by one that has been unpacked whole. Not inside a world, whose next save would
    /// write over what came.
    /// </summary>
    public static bool TryImport(byte[] zip)
    {
        try
        {
            if (WorldCtrl.Instance.IsWorldReady) throw new IOException("请先离开世界");
            AccountFiles.Flush();
            Recover();
            Unpack(zip);
            if (Directory.Exists(archivePath)) SafeFile.Rename(archivePath, Replaced);
            SafeFile.Rename(Unpacked, archivePath);
            bool isSound = ThornveilLoadSystem.TryRecoverArchive();
            Facade.Instance.PostNotification(NOTI_ARCHIVE_REPLACED);
            return isSound;
        }
        catch (Exception e) when (SafeFile.IsFailure(e) || e is InvalidDataException)
        {
            Debug.LogWarning($"[ArchiveTransfer] {e.Message}");
            ThornveilLoadSystem.TryRecoverArchive();
            return false;
        }
    }

    /// <summary>Clears away what an import has left; the old archive comes back if the new one never arrived.</summary>
    internal static void Recover()
    {
        if (Directory.Exists(Replaced) && !Directory.Exists(archivePath)) SafeFile.Rename(Replaced, archivePath);
        ArchiveFolder.Delete(Import);
    }

    static void Unpack(byte[] zip)
    {
        using var archive = new ZipArchive(new MemoryStream(zip));
        bool holdsSaves = false;
        foreach (var entry in archive.Entries.Where(entry => entry.Name != ""))
        {
            // An entry whose name would lead out of the folder is left out.
            string[] steps = entry.FullName.Split('/', '\\');
            if (!steps.All(ArchiveFolder.IsValidName)) continue;

            using var content = new MemoryStream();
            using (var packed = entry.Open()) packed.CopyTo(content);
            byte[] bytes = content.ToArray();
            if (Crc32.Of(bytes) != entry.Crc32) throw new InvalidDataException($"{entry.FullName} 已损坏");
            SafeFile.Write(Path.Combine([Unpacked, .. steps]), bytes);
            holdsSaves |= steps is ["World", _, worldSavName] or ["Player", _, playerSavName];
        }
        if (!holdsSaves) throw new InvalidDataException("压缩包里没有存档");
    }

    static void Tell(string tip) => TipsManager.GetInstance().AddTips(tip);
}
