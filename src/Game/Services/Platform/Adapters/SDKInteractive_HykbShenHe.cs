using System.Collections;
using System.Text;
using Engine.Storage;
using Thornveil.Platform.Channels;

namespace Thornveil.Platform;

/// <summary>The build that the 4399 game box reviews: its Android activity signs in, and its server judges texts.</summary>
public sealed class SDKInteractive_HykbShenHe : SDKInteractive
{
    /// <summary>Preferences: the player has agreed once; the base address of the word check.</summary>
    public const string AgreedKey = "FirstOpenGame", WordCheckUrlKey = "WordCheckUrl";

    const string Warning = "[Hykb] ";

    /// <summary>A shorter reply of the word check lists no word; a number of this length is an error code.</summary>
    const int CodeLength = 4;

    public override void Init()
    {
        if (NativeSdks.Try(Warning, HykbShenHeSDK.Init) is { Success: false } failure)
        {
            OnInitSDK(false);
            Message(failure.Message);
            return;
        }

        if (PlatformChannelCredentials.LoadOrDefault() is { } credentials && credentials.IsHykbUmengConfigured())
        {
            string key = credentials.Hykb_Android_UmengAppKey;
            NativeSdks.Try(Warning, () => NativeSdks.Umeng.Start(key, HykbPlatformChannel.Tag, logs: Developer.IsOn));
        }

        if (Preferences.Has(AgreedKey)) OnFirstOpenGameAgreement(true);
        else Facade.Instance.ViewCore.ShowView(ViewName.PanelHykbFirstOpenGame);
    }

    public override void OnFirstOpenGameAgreement(bool agree)
    {
        if (!agree)
        {
            Exit();
            return;
        }

        Preferences.SetInt(AgreedKey, 1);
        OnInitSDK(true);
    }

    public override void Login()
    {
        if (!TryAndTell(HykbShenHeSDK.Login)) LoginIsSuccess(false);
    }

    /// <summary>The activity's answer to <see cref="Login"/>, on the main thread; without a user when it has failed.</summary>
    public void OnHykbLoginFinishCallBack(string? userId, string? accessToken) =>
        LoginSdkOK(userId ?? "", accessToken ?? "", HykbPlatformChannel.Tag);

    public override void Logout()
    {
        NativeSdks.Try(Warning, HykbShenHeSDK.Logout);
        NativeSdks.Try(Warning, () => NativeSdks.Hykb.Logout());
        base.Logout();
    }

    public override void OpenGameDetail() => TryAndTell(() => NativeSdks.Hykb.OpenGameDetail());
    public override void OpenGameBBS() => WebPage.HykbForum.Open();
    public override void OpenGameUserPrivacyUrl() => WebPage.PassportPrivacy.Open();
    public override void OpenGameUserServicesUrl() => WebPage.PassportServices.Open();

    public override IEnumerator FilterSensitiveWords(string content, Action<int, bool>? resultCallBack)
    {
        var request = AskWordCheck(content);
        yield return request;

        var (code, hasSensitiveWord) = VerdictOf(request.Result);
        resultCallBack?.Invoke(code, hasSensitiveWord);
    }

    protected override void OnSignedIn()
    {
        base.OnSignedIn();
        TipsManager.GetInstance().AddTips("登录成功");
    }

    static bool TryAndTell(Action call)
    {
        var result = NativeSdks.Try(Warning, call);
        Message(result.Message);
        return result.Success;
    }

    static Task<WebReply> AskWordCheck(string content)
    {
        var credentials = PlatformChannelCredentials.LoadOrDefault();
        string appId = credentials?.WordCheck_AppId ?? "";
        string now = $"{DateTimeUtils.DateTimeToTimestampReturnInt(DateTime.UtcNow)}";
        string sign = EncryptUtils.GetMD5($"appid={appId}&ts={now}&{credentials?.WordCheck_Secret}");
        string form = $"toCheck={Uri.EscapeDataString(content)}&level=1&byPinyin=True&simpleMatch=true";
        return WebReply.Ask(
            $"{Preferences.GetString(WordCheckUrlKey).TrimEnd('/')}/test/matchService.do",
            [("appid", appId), ("ts", now), ("sign", sign)],
            new StringContent(form, Encoding.UTF8, "application/x-www-form-urlencoded"));
    }

    static (int Code, bool HasSensitiveWord) VerdictOf(WebReply reply)
    {
        if (reply.Error is not null) Debug.LogError("FilterSensitiveWords: www.error != null");
        else if (reply.Text == "") Debug.LogError("FilterSensitiveWords: www.text IsNullOrEmpty");
        else if (reply.Text.Length < CodeLength) return (Success, false);
        else if (!int.TryParse(reply.Text[..CodeLength], out _)) return (Success, true);
        else TipsManager.GetInstance().AddTips(reply.Text[..CodeLength]);
        return (Failure, false);
    }
}
