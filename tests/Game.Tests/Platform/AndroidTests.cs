/*
 * Checks what the game asks of Android through FakeJava, which plays the bridge and all Java
 * objects and notes each call. A test binds it to NativeSdks before the step that needs Android,
 * or leaves it unbound to see how the game copes without. The remote word check uses a local HTTPS
 * server instead and inspects the request it received.
 */
using System.Text;
using Engine.Storage;
using Thornveil.Platform;

namespace Thornveil.Tests;

public class AndroidTests : TitleFixture
{
    readonly FakeJava java = new();

    [Fact]
    public void ErrorsAndNothingElseReachTheCrashReports()
    {
        NativeSdks.Instance.BoundAndroid = java;
        ShipCredentials(("Bugly_Android_AppId", "app"));
        SignIn();
        // The order matters: the privacy information is set before the reporter is initialised.
        Assert.Equal(
            ["getApplicationContext", "setCollectPrivacyInfo", "enableObtainId", "initCrashReport", "setAppChannel"],
            java.Calls.Take(5).Select(call => call.Method));
        Assert.Equal(["setUserId", AppData.channelUid], [java.Calls[^1].Method, java.Calls[^1].Args[0]]);

        java.Calls.Clear();
        // Neither this repeated start nor the warning may reach Java, since the list was just
        // cleared and must end with the error alone.
        BuglyCrashReporter.Instance.TryInit();
        Debug.LogWarning("only a warning");
        Debug.LogError("an error");
        Assert.Equal([4, "Error", "an error", "", null], Assert.Single(java.Calls).Args);
        // Handles that were opened and not disposed, or disposed twice, would leave this off zero.
        Assert.Equal(0, java.OpenHandles);
    }

    [Fact]
    public void WithoutAndroidTheGameGoesOnUnreported()
    {
        ShipCredentials(("Bugly_Android_AppId", "app"));
        SignIn();
        Assert.Equal((true, false), (IsShown<PanelGamePortal>(), BuglyCrashReporter.Instance.IsInitialized));
        Assert.False(AndroidNativeBridge.IsAvailable());
    }

    [Fact]
    public void TheReviewBuildNeedsAndroidAndConsentAndThenItsActivitySignsIn()
    {
        UseAdapter<SDKInteractive_HykbShenHe>();
        SignIn();
        Assert.Equal("Android 在当前平台不可用", LastTip);

        // Bound only after the first attempt has failed, so the login button must still work for a
        // second one.
        NativeSdks.Instance.BoundAndroid = java;
        Click<PanelLogin>("[CLK]BtnLogin");
        Click<PanelHykbFirstOpenGame>("[CLK]BtnOk");
        Assert.Equal(["Init", "Login"], java.Calls.Select(call => call.Method));

        // FakeJava returns null from Login and calls nobody back, so the activity's answer is
        // given by hand.
        SDKInteractive.GetInstance<SDKInteractive_HykbShenHe>()!.OnHykbLoginFinishCallBack("box-user", "box-token");
        Assert.Equal((true, "hykb", "box-user"), (IsShown<PanelGamePortal>(), AppData.channel, AppData.channelUidChecked));
    }

    [Theory]
    [InlineData("{}", 1, false), InlineData("""{"word":"x"}""", 1, true)]
    [InlineData("1002 expired", -1, false), InlineData("", -1, false), InlineData(null, -1, false)]
    public void TheRemoteWordCheckIsSignedAndItsReplyUnderstood(string? reply, int code, bool hasWord)
    {
        using var server = new HttpsServer();
        server.Says(reply);
        Preferences.SetString(SDKInteractive_HykbShenHe.WordCheckUrlKey, server.Address);
        ShipCredentials(("WordCheck_AppId", "12345"), ("WordCheck_Secret", "secret"));
        UseAdapter<SDKInteractive_HykbShenHe>();

        (int, bool)? verdict = null;
        var sdk = SDKInteractive.GetInstance();
        sdk.StartRoutine(sdk.FilterSensitiveWords("a&level=0", (code, hasWord) => verdict = (code, hasWord)));
        Await(() => verdict is not null);

        var asked = Assert.Single(server.Asked);
        Assert.Equal((code, hasWord), verdict);
        // Recomputed from the ts that was sent, because the time of the request is not known here.
        Assert.Equal(EncryptUtils.GetMD5($"appid=12345&ts={asked["ts"]}&secret"), asked["sign"]);
        // The ampersand and equals sign of the text arrive escaped, so its "level=0" stays part of
        // the text and the real level is still 1.
        Assert.StartsWith("toCheck=a%26level%3D0&level=1&", Encoding.UTF8.GetString(asked.Body));
    }

    /// <summary>Every class and object at once.</summary>
    sealed class FakeJava : IAndroidBridge, IJavaObject
    {
        public List<(string Method, object?[] Args)> Calls { get; } = [];
        /// <summary>
        /// Raised by Open and lowered by Dispose; as one object plays all, it shows how many are
        /// open but not which.
        /// </summary>
        public int OpenHandles { get; private set; }

        public IJavaObject OpenClass(string className) => Open();
        public IJavaObject CurrentActivity() => Open();
        public object? Field(string name) => Open();
        public void Dispose() => OpenHandles--;

        public object? Call(string method, params object?[] args)
        {
            Calls.Add((method, args));
            // Getters hand out a new handle that the caller must dispose; other methods return
            // null and open nothing.
            return method.StartsWith("get") ? Open() : null;
        }

        FakeJava Open()
        {
            OpenHandles++;
            return this;
        }
    }
}
