/*
 * Plays the TapTap SDK in memory. Methods without a result note their call on the caller's thread,
 * while those that go through Later note it and answer on a pool thread, so callers have to wait
 * for them. Tests set Account, Dialog and Failures beforehand and read Calls, Cloud and
 * LastZipPath afterwards. The call log and the cloud are concurrent collections because several
 * threads touch them.
 */
using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Thornveil.Platform;

namespace Thornveil.Tests;

/// <summary>Answers from other threads, keeps its cloud in memory, notes each call and fails those that it is told to.</summary>
sealed class FakeTapTap : ITapTapSdk
{
    public TapTapAccount? Account { get; set; } = new() { OpenId = "open", UnionId = "union", AccessToken = "access-token" };

    /// <summary>What the login dialog waits for; without it the account signs in at once.</summary>
    public Task<TapTapAccount?>? Dialog { get; set; }

    /// <summary>
    /// Kept so that a test can raise compliance codes itself; nothing in this class calls it.
    /// </summary>
    public Action<int, string?>? ComplianceHandler { get; private set; }
    /// <summary>
    /// Entries are the method's name and, if there is one, its argument, such as "SetUserId open"
    /// or "Logout".
    /// </summary>
    public ConcurrentQueue<string> Calls { get; } = [];
    public ConcurrentDictionary<string, (TapTapArchive Record, byte[] Zip)> Cloud { get; } = [];

    /// <summary>Each is thrown once, by the next call of that name.</summary>
    public List<(string Call, Exception Failure)> Failures { get; } = [];

    public string? LastZipPath { get; private set; }

    public void Start(TapTapOptions options) => Note(options.ClientToken);
    public void RegisterComplianceHandler(Action<int, string?> onResult) => ComplianceHandler = onResult;
    public void StartCompliance(string openId) => Note(openId);
    public void ExitCompliance() => Note();
    public void CheckForceUpdate() => Note();
    public void UpdateGame(Action? onCancel) => Note();
    /// <summary>
    /// A Dialog is returned as it is: it skips Later, so no Login is noted and no failure is thrown
    /// for it.
    /// </summary>
    public Task<TapTapAccount?> Login(IReadOnlyList<string> scopes) => Dialog ?? Later(() => Account);
    public void Logout() => Note();
    public void CloseLoginPanel() => Note();
    public Task<TapTapAccount?> CurrentAccount() => Later(() => Account);
    public void ReportDeviceLogin() => Note();
    public void SetUserId(string userId) => Note(userId);
    public void ClearUser() => Note();
    public void LogEvent(string name, string propertiesJson) => Note(propertiesJson);
    public void RegisterCloudSaveHandler(Action<int> onResult) => Note();
    public void UnlockAchievement(string achievementId) => Note(achievementId);

    /// <summary>
    /// The list begins with a null entry, which its readers must be able to skip.
    /// </summary>
    public Task<IReadOnlyList<TapTapArchive?>?> ListArchives() =>
        Later<IReadOnlyList<TapTapArchive?>?>(() => [null, .. Cloud.Values.Select(stored => stored.Record)]);

    /// <summary>
    /// A fresh id each time, so the cloud grows by one, whereas UpdateArchive writes under the id
    /// it is given.
    /// </summary>
    public Task<TapTapArchive?> CreateArchive(TapTapArchiveMetadata metadata, string zipPath, string coverPath) =>
        Later(() => Store($"{Guid.NewGuid()}", metadata, zipPath));

    public Task<TapTapArchive?> UpdateArchive(string uuid, TapTapArchiveMetadata metadata, string zipPath, string coverPath) =>
        Later(() => Store(uuid, metadata, zipPath));

    /// <summary>
    /// An unknown uuid fails the task rather than giving null.
    /// </summary>
    public Task<byte[]?> ArchiveData(string uuid, string fileId) => Later<byte[]?>(() => Cloud[uuid].Zip);

    /// <summary>Its time is long ago, so that every local file is newer.</summary>
    TapTapArchive? Store(string uuid, TapTapArchiveMetadata metadata, string zipPath) =>
        (Cloud[uuid] = (new(uuid, "file", metadata.Name, ModifiedTime: 1), File.ReadAllBytes(LastZipPath = zipPath))).Record;

    /// <summary>
    /// The caller's name is caught here and passed on, since Note would otherwise record "Later".
    /// </summary>
    Task<T> Later<T>(Func<T> answer, [CallerMemberName] string call = "") => Task.Run(() =>
    {
        // Comes before the answer, so a call that is told to fail stores nothing.
        Note(call: call);
        return answer();
    });

    void Note(string argument = "", [CallerMemberName] string call = "")
    {
        Calls.Enqueue($"{call} {argument}".Trim());
        // With no match Find gives a default tuple whose Failure is null, and the pattern rejects
        // it. The entry is removed before the throw, so ten equal entries fail ten calls.
        if (Failures.Find(failure => failure.Call == call) is { Failure: not null } due && Failures.Remove(due))
            throw due.Failure;
    }
}
