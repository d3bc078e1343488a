namespace Thornveil.Platform;

/// <summary>The game's way to its channel. Until <see cref="Bootstrap"/> has made one, every request fails at once.</summary>
public static class PlatformSDKFacade
{
    static readonly PlatformResult NotStarted = PlatformResult.Fail("渠道尚未启动");

    public static PlatformServiceHost Host => PlatformServiceHost.Instance;
    public static PlatformChannelId ActiveChannelId => PlatformChannelRegistry.ResolveActiveChannelId();
    public static bool IsReady => Host.IsReady;

    public static void Bootstrap(ResultCallback? callback) => Host.Bootstrap(callback);
    public static void Shutdown() => Host.Shutdown();

    public static void Login(UserCallback? callback)
    {
        if (Host.Channel is not { } channel) callback?.Invoke(NotStarted, null);
        else channel.Login.Login(OnAnswer);

        void OnAnswer(PlatformResult result, PlatformUser? user)
        {
            if (result.Success && user is not null) Host.Channel?.Analytics.SetUserId(user.Uid);
            PlatformEvents.RaiseLogin(result, user);
            callback?.Invoke(result, user);
        }
    }

    public static void Logout(ResultCallback? callback)
    {
        if (Host.Channel is not { } channel) callback?.Invoke(NotStarted);
        else channel.Login.Logout(OnAnswer);

        void OnAnswer(PlatformResult result)
        {
            if (result.Success) Host.Channel?.Analytics.ClearUserId();
            PlatformEvents.RaiseLogout(result);
            callback?.Invoke(result);
        }
    }

    public static void TrackEvent(string eventName, IReadOnlyDictionary<string, object?>? properties = null) =>
        Host.Channel?.Analytics.TrackEvent(eventName, properties);

    public static void UploadCloudSave(ResultCallback? callback) =>
        Ask(callback, channel => channel.CloudSave.Upload(callback));

    public static void DownloadCloudSave(ResultCallback? callback, bool overwriteLocal) =>
        Ask(callback, channel => channel.CloudSave.Download(callback, overwriteLocal));

    public static void CheckAppUpdate(ResultCallback? callback) =>
        Ask(callback, channel => channel.AppUpdate.CheckForceUpdate(callback));

    static void Ask(ResultCallback? callback, Action<IPlatformChannel> request)
    {
        if (Host.Channel is { } channel) request(channel);
        else callback?.Invoke(NotStarted);
    }
}
