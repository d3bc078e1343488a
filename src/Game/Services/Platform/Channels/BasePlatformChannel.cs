namespace Thornveil.Platform.Channels;

/// <summary>A channel that offers nothing. A real one sets the services that its publisher has.</summary>
public abstract class BasePlatformChannel(PlatformChannelId channelId, string channelName) : IPlatformChannel
{
    public PlatformChannelId ChannelId => channelId;
    public string ChannelName => channelName;
    public bool IsInitialized { get; private set; }

    public ILoginService Login { get; protected init; } = new NullLoginService();
    public IComplianceService Compliance { get; protected init; } = new NullComplianceService();
    public IShareService Share { get; } = new NullShareService();
    public IPushService Push { get; } = new NullPushService();
    public IAnalyticsService Analytics { get; protected init; } = new NullAnalyticsService();
    public ICloudSaveService CloudSave { get; protected set; } = new NullCloudSaveService();
    public IAppUpdateService AppUpdate { get; protected init; } = new NullAppUpdateService();

    public void Initialize(ResultCallback? callback)
    {
        var result = Start();
        IsInitialized = result.Success;
        callback?.Invoke(result);
    }

    public void Dispose() => IsInitialized = false;

    protected abstract PlatformResult Start();
}

public sealed class AppStorePlatformChannel() : BasePlatformChannel(PlatformChannelId.AppStore, "appstore")
{
    protected override PlatformResult Start() => PlatformResult.Ok("AppStore stub");
}

public sealed class GooglePlayPlatformChannel() : BasePlatformChannel(PlatformChannelId.GooglePlay, "googleplay")
{
    protected override PlatformResult Start() => PlatformResult.Ok("GooglePlay stub");
}
