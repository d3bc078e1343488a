using Thornveil.Platform.Channels;

namespace Thornveil.Platform;

public static class PlatformChannelRegistry
{
    public static PlatformChannelId ResolveActiveChannelId() =>
        BuildActiveChannel.LoadPlatformChannelId() ?? PlatformChannelId.TapTap;

    public static IPlatformChannel CreateActive() => Create(ResolveActiveChannelId());

    /// <summary>A new channel that has yet to be started.</summary>
    public static IPlatformChannel Create(PlatformChannelId channelId)
    {
        if (channelId == PlatformChannelId.Hykb) Debug.LogWarning("[PlatformSDK] 未定义 CHANNEL_HYKB，Hykb 回退为 Local");
        return channelId switch
        {
            PlatformChannelId.TapTap => new TapTapPlatformChannel(),
            PlatformChannelId.GooglePlay => new GooglePlayPlatformChannel(),
            PlatformChannelId.AppStore => new AppStorePlatformChannel(),
            _ => new LocalPlatformChannel(),
        };
    }
}
