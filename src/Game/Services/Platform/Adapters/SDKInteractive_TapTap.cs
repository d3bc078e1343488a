namespace Thornveil.Platform;

/// <summary>The usual adapter. Despite its name it leads to whichever channel the build has, even the local one.</summary>
public sealed class SDKInteractive_TapTap : SDKInteractive
{
    bool logining;

    public override void Init()
    {
        BuglyCrashReporter.Instance.TryInit();
        PlatformSDKFacade.Bootstrap(result =>
        {
            OnInitSDK(result.Success);
            if (!result.Success) Message($"TapSDK 初始化失败：{result.Message}");
        });
    }

    public override void Login()
    {
        if (logining) return;
        logining = true;
        PlatformSDKFacade.Login(OnAnswer);
    }

    /// <summary>The player leaves whatever the channel makes of it.</summary>
    public override void Logout() => PlatformSDKFacade.Logout(_ => base.Logout());

    public void UploadCloudSave(Action<bool>? onDone) =>
        PlatformSDKFacade.UploadCloudSave(result => onDone?.Invoke(result.Success));

    public void DownloadCloudSave(Action<bool>? onDone) =>
        PlatformSDKFacade.DownloadCloudSave(result => onDone?.Invoke(result.Success), overwriteLocal: false);

    public void CheckForceUpdate() => PlatformSDKFacade.CheckAppUpdate(null);

    void OnAnswer(PlatformResult result, PlatformUser? user)
    {
        logining = false;
        if (result.Success && user is not null)
        {
            // A channel that gives no age keeps minors out by itself.
            AppData.age = user.Age > 0 ? user.Age : AppData.AdultAge;
            LoginIsSuccess(true);
        }
        else
        {
            LoginIsSuccess(false);
            Message(result.Message);
        }
    }
}
