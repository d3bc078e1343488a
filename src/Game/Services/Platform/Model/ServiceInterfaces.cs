namespace Thornveil.Platform;

public interface ILoginService
{
    bool IsLoggedIn { get; }
    PlatformUser? CurrentUser { get; }

    void Init(ResultCallback? callback);
    void Login(UserCallback? callback);
    void Logout(ResultCallback? callback);
    void SwitchAccount(UserCallback? callback);
}

public interface ICloudSaveService
{
    bool IsSupported { get; }
    string? LocalSaveFolderPath { get; }

    /// <summary>Replaces the cloud copy with the local saves.</summary>
    void Upload(ResultCallback? callback);

    /// <param name="overwriteLocal">Without it the answer may be <see cref="CloudCode.LocalIsNewer"/>.</param>
    void Download(ResultCallback? callback, bool overwriteLocal);
}

public interface IAnalyticsService
{
    void Init(string? appKey, string channelName);
    void SetUserId(string? userId);
    void ClearUserId();
    void TrackEvent(string? eventName, IReadOnlyDictionary<string, object?>? properties);
}

public interface IComplianceService
{
    IRealNameService RealName { get; }
    IAntiAddictionService AntiAddiction { get; }

    /// <summary>Calls back with the text to use instead.</summary>
    void FilterSensitiveWords(string? content, TextCallback? callback);
}

public interface IRealNameService
{
    bool IsSupported { get; }

    /// <summary>The flag says that the player counts as verified.</summary>
    void QueryStatus(FlagCallback? callback);
    void ShowAuthUI(ResultCallback? callback);
}

public interface IAntiAddictionService
{
    bool IsSupported { get; }

    void Init(ResultCallback? callback);
    void ReportPlayTime(int minutes, ResultCallback? callback);
    void CheckPlayable(FlagCallback? callback);
}

public interface IAppUpdateService
{
    bool IsSupported { get; }

    void CheckForceUpdate(ResultCallback? callback);

    /// <param name="onCancel">The player declines, or there is no prompt to show.</param>
    void PromptUpdate(Action? onCancel);
}

public interface IShareService
{
    bool IsSupported { get; }

    void ShareText(string title, string content, string url, ResultCallback? callback);
    void ShareImage(string title, string imagePath, ResultCallback? callback);
}

public interface IPushService
{
    bool IsSupported { get; }

    void Init(ResultCallback? callback);
    void RequestPermission(ResultCallback? callback);
    void GetPushToken(TextCallback? callback);
}
