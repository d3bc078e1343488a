using System.IO.Compression;
using Engine.Storage;

namespace Thornveil.Platform.Channels;

/// <summary>Keeps the whole archive as one zip in TapTap's cloud. One transfer runs at a time.</summary>
public sealed class TapTapCloudSaveService(PlatformChannelCredentials credentials) : ICloudSaveService
{
    /// <summary>Preferences: the cloud archive that this installation used last, and the account that it belongs to.</summary>
    public const string PrefArchiveUuid = "TapTap_CloudArchiveUuid", PrefArchiveOwner = "TapTap_CloudArchiveOwner";

    const string NoArchiveCoverPath = "", NotReadyYet = "Init or login state check failed";
    const int MaxAttempts = 10;
    const float SecondsBetweenAttempts = 0.5f;

    bool busy;

    public bool IsSupported => true;
    public string LocalSaveFolderPath => SaveConst.archivePath;

    static ITapTapSdk Sdk => NativeSdks.TapTap;
    string ArchiveName => credentials.TapTap_Android_CloudArchiveName;

    public void Upload(ResultCallback? callback) => Transfer(UploadSteps, callback);
    public void Download(ResultCallback? callback, bool overwriteLocal) =>
        Transfer(() => DownloadSteps(overwriteLocal), callback);

    void Transfer(Func<Task<PlatformResult>> steps, ResultCallback? callback)
    {
        if (busy)
        {
            callback?.Invoke(PlatformResult.Fail(CloudCode.Busy, "云存档操作进行中"));
            return;
        }

        busy = true;
        ResultOf(steps()).Then(result =>
        {
            busy = false;
            callback?.Invoke(result);
        });
    }

    static async Task<PlatformResult> ResultOf(Task<PlatformResult> transfer)
    {
        try
        {
            return await transfer.OnMainThread();
        }
        catch (Exception failure)
        {
            return PlatformResult.Fail((failure as TapTapException)?.Code ?? PlatformResult.Failed, failure.Message);
        }
    }

    async Task<PlatformResult> UploadSteps()
    {
        string zipPath = Path.Combine(Path.GetTempPath(), $"tap_upload_{Guid.NewGuid():N}.zip");
        try
        {
            Directory.CreateDirectory(LocalSaveFolderPath);
            File.WriteAllBytes(zipPath, ArchiveTransfer.Pack(CompressionLevel.Fastest) ?? throw new IOException("无法读取本地存档"));

            string owner = (await Sdk.CurrentAccount().OnMainThread())?.OpenId ?? "";
            var archive = await Send(zipPath, owner).OnMainThread()
                ?? throw new TapTapException(PlatformResult.Failed, "云存档接口返回空结果");
            if (archive.Uuid != "") Remember(archive, owner);
            return PlatformResult.Ok();
        }
        catch (Exception failure)
        {
            string summary = failure is TapTapException refusal ? $"code={refusal.Code}，message={refusal.Message}\n" : "";
            Debug.LogError($"[CloudSave] Tap 上传异常：{summary}{failure}");
            throw;
        }
        finally
        {
            File.Delete(zipPath);
        }
    }

    /// <summary>
    /// Updates the archive that is remembered for this owner; without one, or when that is refused, makes a new one.
    /// </summary>
    async Task<TapTapArchive?> Send(string zipPath, string owner)
    {
        int now = (int)(DateTimeOffset.UtcNow.ToUnixTimeSeconds() % int.MaxValue);
        var metadata = new TapTapArchiveMetadata(ArchiveName, "game save", AppData.versionName, now);
        string uuid = Preferences.GetString(PrefArchiveOwner) == owner ? Preferences.GetString(PrefArchiveUuid) : "";
        Debug.Log($"[CloudSave] Tap 上传请求：存档={ArchiveName}，大小={new FileInfo(zipPath).Length}B，创建={uuid == ""}");
        try
        {
            if (uuid != "")
                return await AwaitCloudReady(() => Sdk.UpdateArchive(uuid, metadata, zipPath, NoArchiveCoverPath)).OnMainThread();
        }
        catch (TapTapException)
        {
            Preferences.Delete(PrefArchiveUuid);
            Preferences.Delete(PrefArchiveOwner);
            Preferences.Flush();
        }

        return await AwaitCloudReady(() => Sdk.CreateArchive(metadata, zipPath, NoArchiveCoverPath)).OnMainThread();
    }

    async Task<PlatformResult> DownloadSteps(bool overwriteLocal)
    {
        var archives = await AwaitCloudReady(Sdk.ListArchives).OnMainThread();
        if (archives?.FirstOrDefault(archive => archive?.Name == ArchiveName) is not { } target)
            return PlatformResult.Fail("云端无存档");
        if (!overwriteLocal && target.ModifiedTime > 0 && LocalModifiedUnixSeconds() > target.ModifiedTime)
            return PlatformResult.Fail(CloudCode.LocalIsNewer, "本地存档比云端新，需要确认覆盖");

        if (await Sdk.CurrentAccount().OnMainThread() is not { OpenId: not "" and var owner })
            return PlatformResult.Fail(CloudCode.NotSignedIn, "请先登录 TapTap");
        Remember(target, owner);

        if (await AwaitCloudReady(() => Sdk.ArchiveData(target.Uuid, target.FileId)).OnMainThread() is not { Length: > 0 } zip)
            return PlatformResult.Fail("云存档数据为空");
        if (LeadsOutOfItsFolder(zip)) return PlatformResult.Fail("云存档包含非法路径");
        return ArchiveTransfer.TryImport(zip) ? PlatformResult.Ok() : PlatformResult.Fail("云存档无法读取，本地存档未改动");
    }

    /// <summary>Just after a login the SDK refuses requests for a moment; they are repeated until it is ready.</summary>
    static async Task<T> AwaitCloudReady<T>(Func<Task<T>> request)
    {
        for (int attempt = 1; ; attempt++)
        {
            try
            {
                return await request().OnMainThread();
            }
            catch (TapTapException refusal)
                when (attempt < MaxAttempts && refusal.Message.Contains(NotReadyYet, StringComparison.OrdinalIgnoreCase))
            {
                await MainThreadTasks.Delay(SecondsBetweenAttempts).OnMainThread();
            }
        }
    }

    static void Remember(TapTapArchive archive, string owner)
    {
        Preferences.SetString(PrefArchiveUuid, archive.Uuid);
        Preferences.SetString(PrefArchiveOwner, owner);
        Preferences.Flush();
    }

    long LocalModifiedUnixSeconds() => !Directory.Exists(LocalSaveFolderPath) ? 0
        : Directory.EnumerateFiles(LocalSaveFolderPath, "*", SearchOption.AllDirectories)
            .Select(file => new DateTimeOffset(File.GetLastWriteTimeUtc(file)).ToUnixTimeSeconds()).DefaultIfEmpty().Max();

    static bool LeadsOutOfItsFolder(byte[] zip)
    {
        using var archive = new ZipArchive(new MemoryStream(zip));
        return archive.Entries.Any(entry => Path.IsPathRooted(entry.FullName) || entry.FullName.Split('/', '\\').Contains(".."));
    }
}
