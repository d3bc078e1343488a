using Engine.Animation;
using Engine.Scene;
using Engine.Storage;
using Thornveil.Platform;

namespace Thornveil;

/// <summary>The first thing to press. It starts the adapter, signs in through it and leads to the portal.</summary>
public sealed class PanelLogin : ViewBase
{
    public const string LoginAgreePrefKey = "PanelLogin_Agree";

    const string LoginButton = "[CLK]BtnLogin", TickBox = "[CLK]mark";
    const float BreathScale = 1.08f, BreathSeconds = 1.8f;

    SDKInteractive sdk = null!;
    bool logining;

    /// <summary>It has to be given anew each time the panel is shown.</summary>
    bool Agree
    {
        get;
        set
        {
            field = value;
            Find($"{TickBox}/mark").Active = value;
            Find("tip").Active = !value;
            Preferences.SetInt(LoginAgreePrefKey, value ? 1 : 0);
        }
    }

    protected override void OnInitDone()
    {
        var hint = Find(LoginButton).Children[1];
        var rest = hint.LocalScale;
        Tween.To(1, BreathScale, BreathSeconds, breath => hint.LocalScale = rest * breath)
            .Eased(Ease.InOutSine).Looped(style: LoopStyle.BackAndForth).BoundTo(hint);

        sdk = SDKInteractive.GetInstance();
        Listen(sdk, nameof(sdk.onInitResult), OnInitResult);
        Listen(sdk, nameof(sdk.onLoginResult), OnLoginResult);
    }

    protected override void OnAppearStart()
    {
        Agree = false;
        EndLogin();
    }

    protected override void OnCLK(SceneObject target)
    {
        switch (target.Name)
        {
            case LoginButton when Agree: BeginLogin(); break;
            case LoginButton: TipsManager.GetInstance().AddTips("请先阅读并同意《用户协议》和《隐私政策》"); break;
            case TickBox: Agree = !Agree; break;
            case "[CLK]UserPrivacy": sdk.OpenGameUserPrivacyUrl(); break;
            case "[CLK]UserServices": sdk.OpenGameUserServicesUrl(); break;
            case "[CLK]ageIdentification": ShowView(nameof(PanelHykbAgeIdentification)); break;
            case "[CLK]Registration": WebPage.Filing.Open(); break;
        }
    }

    // The adapter may answer inside each of these calls.
    void BeginLogin()
    {
        if (logining) return;
        logining = true;
        ShowWaiting(true);
        if (sdk.inited) OnInitResult(isSuccess: true);
        else sdk.Init();
    }

    void OnInitResult(bool isSuccess)
    {
        if (!logining) return;
        ShowWaiting(sdk.UseLoginLoadingOverlay);
        if (isSuccess) sdk.Login();
        else EndLogin();
    }

    void OnLoginResult(bool isSuccess)
    {
        EndLogin();
        if (!isSuccess) return;
        HideSelf();
        ShowView(nameof(PanelGamePortal));
    }

    void EndLogin()
    {
        logining = false;
        ShowWaiting(false);
    }

    void ShowWaiting(bool isWaiting)
    {
        Find("logining").Active = isWaiting;
        foreach (string name in (string[])["Sprite", LoginButton, TickBox]) Find(name).Active = !isWaiting;
    }
}
