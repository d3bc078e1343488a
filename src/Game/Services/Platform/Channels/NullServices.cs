using static Thornveil.Platform.PlatformResult;

namespace Thornveil.Platform.Channels;

// What a channel hands out for a service that it lacks. They answer inside the call: checks pass, and requests are refused.

public sealed class NullLoginService : LoginService
{
    public override void Login(UserCallback? callback) => callback?.Invoke(Fail("Login not supported"), null);
    public override void SwitchAccount(UserCallback? callback) => callback?.Invoke(Fail("SwitchAccount not supported"), null);
}

/// <param name="isLeftToSdk">
/// The publisher's SDK enforces the rules by itself: they count as supported, and still pass here.
/// </param>
public sealed class NullComplianceService(bool isLeftToSdk = false) : IComplianceService
{
    public IRealNameService RealName { get; } = new NullRealNameService { IsSupported = isLeftToSdk };
    public IAntiAddictionService AntiAddiction { get; } = new NullAntiAddictionService { IsSupported = isLeftToSdk };

    public void FilterSensitiveWords(string? content, TextCallback? callback) => callback?.Invoke(Ok(), content);
}

public sealed class NullRealNameService : IRealNameService
{
    public bool IsSupported { get; init; }

    public void QueryStatus(FlagCallback? callback) => callback?.Invoke(Ok(), true);
    public void ShowAuthUI(ResultCallback? callback) => callback?.Invoke(Ok());
}

public sealed class NullAntiAddictionService : IAntiAddictionService
{
    public bool IsSupported { get; init; }

    public void Init(ResultCallback? callback) => callback?.Invoke(Ok());
    public void ReportPlayTime(int minutes, ResultCallback? callback) => callback?.Invoke(Ok());
    public void CheckPlayable(FlagCallback? callback) => callback?.Invoke(Ok(), true);
}

public sealed class NullShareService : IShareService
{
    static readonly PlatformResult Refusal = Fail("Share not supported");

    public bool IsSupported => false;

    public void ShareText(string title, string content, string url, ResultCallback? callback) => callback?.Invoke(Refusal);
    public void ShareImage(string title, string imagePath, ResultCallback? callback) => callback?.Invoke(Refusal);
}

public sealed class NullPushService : IPushService
{
    public bool IsSupported => false;

    public void Init(ResultCallback? callback) => callback?.Invoke(Ok());
    public void RequestPermission(ResultCallback? callback) => callback?.Invoke(Ok());
    public void GetPushToken(TextCallback? callback) => callback?.Invoke(Ok(), "");
}

public class NullAnalyticsService : IAnalyticsService
{
    public virtual void Init(string? appKey, string channelName) { }
    public void SetUserId(string? userId) { }
    public void ClearUserId() { }

    public virtual void TrackEvent(string? eventName, IReadOnlyDictionary<string, object?>? properties) =>
        Debug.Log($"[PlatformSDK] TrackEvent {eventName}");
}

public sealed class NullCloudSaveService : ICloudSaveService
{
    static readonly PlatformResult Refusal = Fail("CloudSave not supported");

    public bool IsSupported => false;
    public string? LocalSaveFolderPath => null;

    public void Upload(ResultCallback? callback) => callback?.Invoke(Refusal);
    public void Download(ResultCallback? callback, bool overwriteLocal) => callback?.Invoke(Refusal);
}

public sealed class NullAppUpdateService : IAppUpdateService
{
    public bool IsSupported => false;

    public void CheckForceUpdate(ResultCallback? callback) => callback?.Invoke(Fail("Update not supported"));
    public void PromptUpdate(Action? onCancel) => onCancel?.Invoke();
}
