using System.Collections;
using Engine.Hosting;
using Engine.Resources;
using Engine.Scene;

namespace Thornveil.Platform;

/// <summary>
/// The adapter through which the title signs a player in and out, and opens the publisher's pages. There is one; it also runs
/// routines for classes that have no object.
/// </summary>
public abstract class SDKInteractive : Behaviour
{
    /// <summary>Codes of <see cref="FilterSensitiveWords"/>: the check has run, or it could not.</summary>
    public const int Success = 1, Failure = -1;

    /// <summary>The text resource in which a build may name an adapter other than <see cref="SDKInteractive_TapTap"/>.</summary>
    public const string ResourcesPath = "Build/active_adapter";

    /// <summary>Once for each <see cref="Init"/>, and for each <see cref="Login"/> that is not abandoned.</summary>
    public event Action<bool>? onInitResult, onLoginResult;

    /// <summary>Null until somebody has asked for it.</summary>
    public static SDKInteractive? Current => App.IsRunning ? MonoSingleRoot.Ensure().Get<SDKInteractive>() : null;

    public bool inited { get; private set; }

    /// <summary>The login panel waits visibly while a login runs.</summary>
    public virtual bool UseLoginLoadingOverlay => true;

    public static SDKInteractive GetInstance() => Current ?? (SDKInteractive)MonoSingleRoot.Ensure().Add(
        TypeRegistry.Find<SDKInteractive>(Assets.Find<string>(ResourcesPath)?.Trim() ?? "") ?? typeof(SDKInteractive_TapTap));

    /// <summary>Makes this kind the adapter; null when there is one of another kind already.</summary>
    public static T? GetInstance<T>() where T : SDKInteractive, new()
    {
        if (Current is { } existing) return existing as T;

        Debug.Log("SDK SDKInteractive is created");
        return MonoSingleRoot.Ensure().Add<T>();
    }

    public abstract void Init();
    public abstract void Login();

    /// <summary>Ends at the login panel.</summary>
    public virtual void Logout()
    {
        Warn("退出账号成功！");
        Main.Instance?.ResetLogin();
    }

    /// <summary>For a publisher's own code. It ends at the login panel all the same.</summary>
    public void OnLogoutFail()
    {
        Warn("退出账号失败！");
        Main.Instance?.ResetLogin();
    }

    public void Exit()
    {
        Debug.LogWarning("SDKInteractive.ApplicationQuit");
        Main.Instance?.QuitGame();
    }

    public virtual void OpenGameDetail() => StorePage().Open(otherwise: "预约入口暂未开放，请稍后关注。");
    public virtual void OpenGameBBS() => Warn(WebPages.NoSuchPage);
    public virtual void OpenGameUserPrivacyUrl() => WebPage.Privacy.Open();
    public virtual void OpenGameUserServicesUrl() => WebPage.Services.Open();

    /// <summary>The player has answered the question that some publishers ask at the first start.</summary>
    public virtual void OnFirstOpenGameAgreement(bool agree) { }

    /// <summary>The publisher's own opinion of a text: a code, and whether it holds a sensitive word. Most have none.</summary>
    public virtual IEnumerator FilterSensitiveWords(string content, Action<int, bool>? resultCallBack)
    {
        resultCallBack?.Invoke(Success, false);
        yield break;
    }

    /// <summary>A passport or a publisher's own dialog has vouched for this user. Without an id the login has failed.</summary>
    public void LoginSdkOK(string uid, string token, string channel = AppData.zenloChannel)
    {
        if (uid != "") AppData.SignIn(channel, uid, token);
        LoginIsSuccess(uid != "");
    }

    public void LoginIsSuccess(bool isSuccess)
    {
        if (isSuccess) OnSignedIn();
        onLoginResult?.Invoke(isSuccess);
    }

    protected static void Message(string? text)
    {
        if (string.IsNullOrEmpty(text)) return;
        Warn(text);
        Debug.LogWarning($"SDK Message args={text}");
    }

    protected void OnInitSDK(bool isSuccess)
    {
        inited = isSuccess;
        onInitResult?.Invoke(isSuccess);
    }

    protected virtual void OnSignedIn()
    {
        // The remembered passwords need not stay in memory.
        ModelManager.Instance.DestroyModel<PassportMgrModel>();
        BuglyCrashReporter.Instance.SetUserId(AppData.channelUid);
    }

    static void Warn(string text) => TipsManager.GetInstance().AddTips(text, TipsManager.TipsType.Warning);

    static WebPage StorePage() => PlatformSDKFacade.ActiveChannelId switch
    {
        PlatformChannelId.TapTap => WebPage.TapTapStore,
        PlatformChannelId.Hykb => WebPage.HykbStore,
        _ when AppData.channel.Contains("tap", StringComparison.OrdinalIgnoreCase) => WebPage.TapTapStore,
        _ when AppData.channel.Contains("hykb", StringComparison.OrdinalIgnoreCase) => WebPage.HykbStore,
        _ => WebPage.Community,
    };
}
