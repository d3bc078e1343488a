namespace Thornveil.Platform.Channels;

/// <summary>The game box's channel has no connection to its SDK, and says so to whatever would need one.</summary>
public sealed class HykbPlatformChannel : BasePlatformChannel
{
    public const string Tag = "hykb";

    internal static readonly PlatformResult NeedsDevice = PlatformResult.Fail("Hykb SDK 需在 Android 真机运行");

    public HykbPlatformChannel() : base(PlatformChannelId.Hykb, Tag)
    {
        Login = new HykbLoginService();
        AppUpdate = new HykbUpdateService();
    }

    protected override PlatformResult Start() => PlatformChannelCredentials.LoadOrDefault()?.IsHykbAndroidConfigured() == true
        ? NeedsDevice
        : PlatformResult.Fail("请在 Resources/Platform/PlatformChannelCredentials 填写 Hykb_Android_GameId");
}

public sealed class HykbLoginService : LoginService
{
    public void InitSdk(string gameId, bool landscape, ResultCallback? callback) =>
        callback?.Invoke(HykbPlatformChannel.NeedsDevice);

    public override void Login(UserCallback? callback) => callback?.Invoke(HykbPlatformChannel.NeedsDevice, null);
}

public sealed class HykbUpdateService : IAppUpdateService
{
    public bool IsSupported => true;

    public void CheckForceUpdate(ResultCallback? callback) => callback?.Invoke(PlatformResult.Fail("HYKB 更新检查仅支持 Android 真机"));
    public void PromptUpdate(Action? onCancel) => onCancel?.Invoke();
}

public static class HykbAchievementBridge
{
    public static void Initialize(string gameId, Action<bool, string>? callback) =>
        callback?.Invoke(false, "HYKB achievement only supports Android device");
}
