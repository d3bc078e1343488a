namespace Thornveil.Platform;

public enum PlatformChannelId { Local, Hykb, TapTap, GooglePlay, AppStore }

// Every operation of a channel accepts a null callback and answers once, on the main thread: inside the call, or in a later
// frame.
public delegate void ResultCallback(PlatformResult result);
public delegate void UserCallback(PlatformResult result, PlatformUser? user);
public delegate void TextCallback(PlatformResult result, string? text);
public delegate void FlagCallback(PlatformResult result, bool flag);

/// <summary>The publisher through whom the game was installed. For a service that he lacks there is a null service.</summary>
public interface IPlatformChannel : IDisposable
{
    PlatformChannelId ChannelId { get; }
    string ChannelName { get; }
    bool IsInitialized { get; }

    ILoginService Login { get; }
    IComplianceService Compliance { get; }
    IShareService Share { get; }
    IPushService Push { get; }
    IAnalyticsService Analytics { get; }
    ICloudSaveService CloudSave { get; }
    IAppUpdateService AppUpdate { get; }

    void Initialize(ResultCallback? callback);
}
