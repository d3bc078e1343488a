/*
 * Drives the TapTap channel against FakeTapTap: login, compliance, achievements, events and cloud
 * saves. The constructor binds the fake and ships the channel's name and credentials, which has to
 * happen before a test signs in or bootstraps. The fake mostly answers from pool threads, so tests
 * wait with Await or AnswerTo before they look at the result. They then compare panels, local
 * saves and progress with the fake's call log and cloud.
 */
using System.IO.Compression;
using Engine.Hosting;
using Engine.Input;
using Engine.Time;
using Thornveil.Platform;
using Thornveil.Platform.Channels;

namespace Thornveil.Tests;

public class TapTapTests : TitleFixture
{
    readonly FakeTapTap sdk = new();

    public TapTapTests()
    {
        NativeSdks.Instance.BoundTapTap = sdk;
        Ship(BuildActiveChannel.ResourcesPath, "taptap");
        ShipCredentials(("TapTap_Android_ClientId", "id"), ("TapTap_Android_ClientToken", "client-token"));
    }

    [Fact]
    public void TheChannelHearsOfAchievementsOnlyWhileSignedInAndOfAllAtTheNextSignIn()
    {
        var achievements = AchievementService.Instance;
        // Starts the channel without signing in, so the achievement reached next has to wait.
        PlatformSDKFacade.Bootstrap(null);
        achievements.Report(AchievementConditionType.DigTile, Mud, 1000);
        Assert.Empty(Sent());

        PlatformEvents.RaiseLogin(PlatformResult.Ok(), new() { ChannelId = "taptap", Uid = "someone", Token = "" });
        achievements.Report(AchievementConditionType.CraftItem, Pickaxe);
        PlatformEvents.RaiseLogout(PlatformResult.Ok());
        achievements.Report(AchievementConditionType.PlaceItem, Torch, 100);
        // The first was missed while signed out and is sent at the login, the second goes out at
        // once. What the torches earned after the logout is not sent.
        Assert.Equal(["UnlockAchievement Achievement_3", "UnlockAchievement Achievement_1"], Sent());

        IEnumerable<string> Sent() => sdk.Calls.Where(call => call.StartsWith("UnlockAchievement"));
    }

    [Fact]
    public void ThePanelWaitsForTheDialogAndComplianceBeginsAfterTheLogin()
    {
        var dialog = new TaskCompletionSource<TapTapAccount?>();
        sdk.Dialog = dialog.Task;
        SignIn();
        Assert.True(Node<PanelLogin>("logining").Active);

        // The dialog ends on a thread of its own, so the panel's change depends on the answer
        // being brought over to the game's.
        new Thread(() => dialog.SetResult(sdk.Account)).Start();
        Await(IsShown<PanelGamePortal>);
        // The union id becomes the channel's uid, the open id the checked one.
        Assert.Equal(
            ("taptap", "union", "open", 18), (AppData.channel, AppData.channelUid, AppData.channelUidChecked, AppData.age));
        // Compliance is the very last call, after the login panel is closed and the user is set.
        Assert.Equal(["CloseLoginPanel", "SetUserId open", "StartCompliance open"], sdk.Calls.TakeLast(3));
        AssertNothingTells("client-token", "access-token");
    }

    [Theory]
    [InlineData(true, null), InlineData(false, "未登录")]
    public void ASessionThatTheSdkRemembersComesBackWithoutADialog(bool isRemembered, string? message)
    {
        if (!isRemembered) sdk.Account = null;
        var login = new TapTapLoginService();
        Assert.Equal(message, AnswerTo(answer => login.TryRestoreSession((result, _) => answer(result))).Message);
        Assert.Equal(isRemembered, login.IsLoggedIn);
        // The whole log is compared: a dialog would have added a Login entry.
        Assert.Equal(isRemembered ? ["CurrentAccount", "StartCompliance open"] : ["CurrentAccount"], sdk.Calls);
    }

    [Theory]
    [InlineData("cancelled", -2, "用户取消登录"), InlineData("broken", -1, "boom"), InlineData("empty", -1, "Tap 登录无返回")]
    public void ALoginThatFailsSaysWhyAndKeepsWhoeverWasSignedIn(string how, int code, string message)
    {
        // Signs in successfully first, so that there is a user whom the failed login could wrongly
        // displace.
        SignInAndWait();
        sdk.Dialog = how switch
        {
            "cancelled" => Task.FromCanceled<TapTapAccount?>(new(canceled: true)),
            "broken" => Task.FromException<TapTapAccount?>(new InvalidOperationException("boom")),
            _ => Task.FromResult<TapTapAccount?>(null),
        };
        // A cancelled task gives -2 and its own message, an exception gives -1 and the exception's
        // message, and a null account counts as a failure too.
        Assert.Equal(PlatformResult.Fail(code, message), AnswerTo(done => PlatformSDKFacade.Login((result, _) => done(result))));
        Assert.Equal("open", PlatformSDKFacade.Host.Channel!.Login.CurrentUser?.Uid);
    }

    [Fact]
    public void ADialogThatIsLeftOpenEndsAfterTwoMinutesAndALateAnswerIsIgnored()
    {
        var dialog = new TaskCompletionSource<TapTapAccount?>();
        sdk.Dialog = dialog.Task;
        SignIn();
        while (Clock.UnscaledElapsed < 119) App.Step(0.25);
        // Still waiting just before two minutes, so the timeout below cannot have come early.
        Assert.True(Node<PanelLogin>("logining").Active);
        Await(() => LastTip == "登录超时");

        dialog.SetResult(sdk.Account);
        Seconds(1);
        // The late answer means that the SDK now has an account the game gave up on, so it is
        // logged out there and the game's uid stays empty.
        Assert.Contains("Logout", sdk.Calls);
        Assert.Equal((true, ""), (Node<PanelLogin>("[CLK]BtnLogin").Active, AppData.channelUid));
    }

    [Fact]
    public void AStartThatFailedIsTriedAgainButOneThatSucceededIsNot()
    {
        NativeSdks.Instance.BoundTapTap = null;
        Assert.Equal("TapTap SDK 在当前平台不可用", AnswerTo(PlatformSDKFacade.Bootstrap).Message);

        NativeSdks.Instance.BoundTapTap = sdk;
        // Fails the update check once; the start must succeed all the same.
        sdk.Failures.Add(("CheckForceUpdate", new TimeoutException()));
        Assert.True(AnswerTo(PlatformSDKFacade.Bootstrap).Success);
        PlatformSDKFacade.Shutdown();
        // After the shutdown a service call has to answer with a failure rather than not at all.
        Assert.False(AnswerTo(PlatformSDKFacade.UploadCloudSave).Success);
        Assert.True(AnswerTo(PlatformSDKFacade.Bootstrap).Success);
        // Two bootstraps with a shutdown between them, yet the SDK itself was started once.
        Assert.Single(sdk.Calls, "Start client-token");
    }

    [Fact]
    public void OnlyTheWishToSwitchTheAccountIsPassedOnAndOnTheMainThread()
    {
        SignInAndWait();
        Assert.True(AnswerTo(done =>
        {
            PlatformEvents.OnSwitchAccount += (result, _) => done(result);
            // The handler is called from a pool thread, so the event has to be carried over to the
            // main one.
            Task.Run(() => Array.ForEach([500, 1001], code => sdk.ComplianceHandler!(code, "")));
        }).Success);
    }

    /// <summary>
    /// Pairs a property's value with the JSON expected, or with null if the event must not be sent.
    /// Lists and dictionaries become text that holds their JSON, hence the escaped quotes; a
    /// dictionary with number keys, an enum, NaN and null each stop the whole event.
    /// </summary>
    public static TheoryData<object?, string?> Properties => new()
    {
        { 'x', """{"p":"x"}""" },
        { ulong.MaxValue, """{"p":18446744073709551615}""" },
        { new[] { 1, 2 }, """{"p":"[1,2]"}""" },
        { new Dictionary<string, object?> { ["k"] = new object?[] { true, null } }, """{"p":"{\u0022k\u0022:[true,null]}"}""" },
        { new Dictionary<int, int> { [1] = 2 }, null },
        { DayOfWeek.Monday, null },
        { double.NaN, null },
        { null, null },
    };

    /// <summary>
    /// The values are enumerated only when the test runs, as such objects do not all survive being
    /// serialized for discovery.
    /// </summary>
    [Theory, MemberData(nameof(Properties), DisableDiscoveryEnumeration = true)]
    public void AnEventIsSentFlatOrNotAtAll(object? value, string? json)
    {
        PlatformSDKFacade.Bootstrap(null);
        PlatformSDKFacade.TrackEvent("dug", new Dictionary<string, object?> { ["p"] = value });
        // Without a LogEvent entry the expression is null, which matches the cases that expect
        // nothing to be sent.
        Assert.Equal(json, sdk.Calls.SingleOrDefault(call => call.StartsWith("LogEvent"))?["LogEvent ".Length..]);
    }

    [Fact]
    public void TheCloudCopyComesBackOnlyAfterBothQuestionsHaveHadAYes()
    {
        new MapInfo("云上").TryCreate();
        SignInAndWait();
        Click<PanelGamePortal>("[CLK]upload");
        Await(() => LastTip == "云存档上传成功");
        // The zip was only needed for the upload and must be gone from the disk afterwards.
        Assert.False(File.Exists(sdk.LastZipPath));
        // Exists only on this side, so it makes the local saves differ from the cloud's and must
        // vanish with the download.
        new MapInfo("后来").TryCreate();

        Click<PanelGamePortal>("[CLK]cloudSave");
        AskForTheCloudCopy();
        // Neither a click beside the panel nor Escape may answer the question; the left button
        // pressed next must still be there.
        HudFixture.Hold(new Vector2(5, 5));
        HudFixture.LetGo();
        HudFixture.Strike(Key.Escape);
        Click<PanelAlertLeftOk>("[CLK]BtnLeft");
        AskForTheCloudCopy();
        // The panel goes away with no button pressed, which must count as a no.
        Views.HideView(nameof(PanelAlertLeftOk));
        Seconds(1);
        Assert.Equal("", TextOf<PanelCloudArchive>("TxtDownTips"));
        // Both refusals came before anything was fetched.
        Assert.DoesNotContain("ArchiveData", sdk.Calls);

        AskForTheCloudCopy();
        Click<PanelAlertLeftOk>("[CLK]BtnRight");
        Await(() => TextOf<PanelCloudArchive>("TxtDownTips") == "下载成功");
        Assert.Equal("云上", Assert.Single(MapInfo.ReadAll()).name);

        // Says yes to the first question and stops at the second, which uses the same panel and is
        // told apart by its text. It comes up because the fake dates its archives long ago.
        static void AskForTheCloudCopy()
        {
            Click<PanelCloudArchive>("[CLK]BtnDownload");
            Click<PanelAlertLeftOk>("[CLK]BtnRight");
            Await(() => IsShown<PanelAlertLeftOk>() && TextOf<PanelAlertLeftOk>("Text").StartsWith("本地存档比云端新"));
            Seconds(1);
        }
    }

    [Fact]
    public void ADownloadBringsItsProgressAndWhatWaitedToBeWrittenIsDropped()
    {
        const int Digger = 1003;
        new MapInfo("云上").TryCreate();
        SignInAndWait();
        Dig(Mud);
        AnswerTo(PlatformSDKFacade.UploadCloudSave);

        // Brings both counts to 2 on this side only; the cloud copy still has 1 and 1.
        Dig(Stone);
        Assert.True(AnswerTo(done => PlatformSDKFacade.DownloadCloudSave(done, overwriteLocal: true)).Success);
        Assert.Equal((1, 1), Progress());

        // Gives a write that was still waiting the time to happen. If it did, the restarted game
        // would read the stone's progress from disk.
        Seconds(2);
        Restart();
        Startup.Launch();
        Assert.Equal((1, 1), Progress());

        static void Dig(int tileId)
        {
            AchievementService.Instance.Report(AchievementConditionType.DigTile, tileId);
            CollectionService.Instance.ReportItemMined(tileId);
        }

        static (int Digs, int Finds) Progress() =>
            (AchievementService.Instance.GetProgress(Digger)!.Values.Sum(), CollectionService.Instance.CurrentProgress);
    }

    [Fact]
    public void AListThatIsOpenShowsWhatADownloadHasBrought()
    {
        new MapInfo("云上").TryCreate();
        SignInAndWait();
        AnswerTo(PlatformSDKFacade.UploadCloudSave);
        // The world is gone before the list opens, so its name can appear there only through the
        // download.
        new MapInfo("云上").TryDelete();
        new MapListArgs().Show();
        Seconds(1);

        AnswerTo(done => PlatformSDKFacade.DownloadCloudSave(done, overwriteLocal: true));
        Assert.Equal("云上", TextOf<PanelMapListMain>("MapInfo/InfoGroup/Name/ValueText"));
    }

    [Fact]
    public void AnArchiveIsUpdatedForItsOwnerAndMadeAnewForAnotherOrWhenThatIsRefused()
    {
        SignInAndWait();
        // The first upload creates the archive and the second updates it, so the count stays at 1.
        Assert.Equal([1, 1], [ArchivesAfterAnUpload(), ArchivesAfterAnUpload()]);
        // A refused update must fall back to creating a new archive, which makes 2.
        sdk.Failures.Add(("UpdateArchive", new TapTapException(404, "gone")));
        Assert.Equal(2, ArchivesAfterAnUpload());
        // The account changes inside the SDK without a new login in the game, so the upload has to
        // find out for itself whose archive it would overwrite.
        sdk.Account = new() { OpenId = "another", UnionId = "" };
        Assert.Equal(3, ArchivesAfterAnUpload());

        int ArchivesAfterAnUpload()
        {
            Assert.True(AnswerTo(PlatformSDKFacade.UploadCloudSave).Success);
            return sdk.Cloud.Count;
        }
    }

    [Theory]
    [InlineData(9, 0), InlineData(10, 77)]
    public void AnSdkThatIsNotReadyIsAskedTenTimesAndMeanwhileNothingElseBegins(int refusals, int code)
    {
        SignInAndWait();
        var notReady = new TapTapException(77, "INIT or login state check failed!");
        sdk.Failures.AddRange(Enumerable.Repeat<(string, Exception)>(("CreateArchive", notReady), refusals));
        double start = Clock.UnscaledElapsed;
        int? second = null;

        Assert.Equal(code, AnswerTo(done =>
        {
            PlatformSDKFacade.UploadCloudSave(done);
            // Begun while the upload is still trying, so it must be turned away as busy rather
            // than queued.
            PlatformSDKFacade.DownloadCloudSave(result => second = result.Code, overwriteLocal: true);
        }).Code);
        Assert.Equal(CloudCode.Busy, second);
        // Ten attempts have nine pauses between them, half a second each on average.
        Assert.True(Clock.UnscaledElapsed - start >= 4.5);
        // The failures are used up by now, so this also shows that giving up does not leave the
        // service busy.
        Assert.True(AnswerTo(PlatformSDKFacade.UploadCloudSave).Success);
    }

    [Theory]
    [InlineData("../escaped", "云存档包含非法路径"), InlineData("notes.txt", "云存档无法读取，本地存档未改动"), InlineData(null, "云存档数据为空")]
    public void ABadCloudCopyLeavesTheSavesAlone(string? entry, string message)
    {
        new MapInfo("家").TryCreate();
        SignInAndWait();
        var zip = new MemoryStream();
        if (entry is not null)
            using (var archive = new ZipArchive(zip, ZipArchiveMode.Create)) archive.CreateEntry(entry);
        // The zip's directory is written when the archive is disposed, so the bytes may be taken
        // only after the using has ended. With a time of 0 the copy is not held back as older than
        // the local save, and its content gets examined.
        sdk.Cloud["bad"] = (new("bad", "file", "main_save", ModifiedTime: 0), zip.ToArray());

        Assert.Equal(message, AnswerTo(done => PlatformSDKFacade.DownloadCloudSave(done, overwriteLocal: false)).Message);
        Assert.Equal("家", Assert.Single(MapInfo.ReadAll()).name);
    }

    static void SignInAndWait()
    {
        SignIn();
        // The fake's login answers from another thread, so the portal does not appear within
        // SignIn itself.
        Await(IsShown<PanelGamePortal>);
        Frames(2);
    }
}
