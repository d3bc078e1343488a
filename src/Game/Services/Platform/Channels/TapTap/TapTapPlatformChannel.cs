namespace Thornveil.Platform.Channels;

/// <summary>The channel of the TapTap store. Its SDK verifies names and limits play time by itself.</summary>
public sealed class TapTapPlatformChannel : BasePlatformChannel
{
    public const string Tag = "taptap";

    public TapTapPlatformChannel() : base(PlatformChannelId.TapTap, Tag)
    {
        Login = new TapTapLoginService();
        Analytics = new TapTapAnalyticsService();
        Compliance = new NullComplianceService(isLeftToSdk: true);
        AppUpdate = new TapTapUpdateService();
    }

    protected override PlatformResult Start()
    {
        if (PlatformChannelCredentials.LoadOrDefault() is not { } credentials || !credentials.IsTapTapAndroidConfigured())
            return PlatformResult.Fail(
                "请在 Resources/Platform/PlatformChannelCredentials 填写 TapTap_Android_ClientId 与 ClientToken");
        if (TapTapSdkInitializer.Instance.Initialize(credentials) is { Success: false } failure) return failure;

        Analytics.Init(null, ChannelName);
        CloudSave = new TapTapCloudSaveService(credentials);
        AppUpdate.CheckForceUpdate(result =>
        {
            if (!result.Success) Debug.LogWarning($"[TapUpdate] 启动检查失败：{result.Message}");
        });
        return PlatformResult.Ok();
    }
}

public sealed class TapTapUpdateService : IAppUpdateService
{
    const string Warning = "[TapUpdate] ";

    public bool IsSupported => true;

    public void CheckForceUpdate(ResultCallback? callback)
    {
        var result = NativeSdks.Try(Warning, () => NativeSdks.TapTap.CheckForceUpdate());
        callback?.Invoke(result);
    }

    public void PromptUpdate(Action? onCancel)
    {
        if (!NativeSdks.Try(Warning, () => NativeSdks.TapTap.UpdateGame(onCancel)).Success) onCancel?.Invoke();
    }
}
