namespace Thornveil.Platform.Channels;

/// <summary>The channel that needs neither account nor network: whoever sits at this machine is signed in, as an adult.</summary>
public sealed class LocalPlatformChannel : BasePlatformChannel
{
    public const string Tag = "local_test";

    public LocalPlatformChannel() : base(PlatformChannelId.Local, "local")
    {
        Login = new LocalLoginService();
        Analytics = new LocalAnalyticsService();
    }

    /// <summary>Five digits that make one login's token differ from the next. They protect nothing.</summary>
    internal static int DrawTokenNumber() => System.Random.Shared.Next(10_000, 99_999);

    protected override PlatformResult Start()
    {
        Login.Init(null);
        Analytics.Init(null, ChannelName);
        return PlatformResult.Ok();
    }
}

public sealed class LocalLoginService : LoginService
{
    public override void Login(UserCallback? callback)
    {
        var user = CurrentUser = new()
        {
            ChannelId = LocalPlatformChannel.Tag,
            Uid = $"local_{PhysicalNetworkInterface.mac}",
            Token = $"token_{LocalPlatformChannel.DrawTokenNumber()}",
            Age = AppData.AdultAge,
            IsAdult = true,
        };
        AppData.SignIn(user.ChannelId, user.Uid, user.Token);
        AppData.age = user.Age;
        callback?.Invoke(PlatformResult.Ok(), user);
    }
}

public sealed class LocalAnalyticsService : NullAnalyticsService
{
    public override void Init(string? appKey, string channelName) => Debug.Log($"[LocalAnalytics] Init {channelName}");

    public override void TrackEvent(string? eventName, IReadOnlyDictionary<string, object?>? properties) =>
        Debug.Log($"[LocalAnalytics] {eventName}");
}
