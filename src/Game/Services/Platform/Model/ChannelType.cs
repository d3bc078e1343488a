using Engine.Resources;

namespace Thornveil.Platform;

/// <summary>
/// A channel as a build names it. TapTap and Hykb have each other's numbers in <see cref="PlatformChannelId"/>.
/// </summary>
public enum ChannelType { Local, TapTap, HYKB, GooglePlay, Apple }

public static class ChannelTypeExtensions
{
    public static PlatformChannelId ToPlatformChannelId(this ChannelType type) => type switch
    {
        ChannelType.TapTap => PlatformChannelId.TapTap,
        ChannelType.HYKB => PlatformChannelId.Hykb,
        ChannelType.GooglePlay => PlatformChannelId.GooglePlay,
        ChannelType.Apple => PlatformChannelId.AppStore,
        _ => PlatformChannelId.Local,
    };

    public static ChannelType FromPlatformChannelId(PlatformChannelId id) =>
        Enum.GetValues<ChannelType>().FirstOrDefault(type => type.ToPlatformChannelId() == id);
}

/// <summary>The channel that this build was made for.</summary>
public static class BuildActiveChannel
{
    public const string ResourcesPath = "Build/active_channel";

    /// <summary>Null when the build names none, or one that does not exist.</summary>
    public static ChannelType? Load() =>
        Enum.TryParse(Assets.Find<string>(ResourcesPath), ignoreCase: true, out ChannelType type) ? type : null;

    public static PlatformChannelId? LoadPlatformChannelId() => Load()?.ToPlatformChannelId();
}
