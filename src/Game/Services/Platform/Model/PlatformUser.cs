namespace Thornveil.Platform;

/// <summary>Somebody whom a channel has signed in. Not a record, whose text form would give the token away.</summary>
public sealed class PlatformUser
{
    /// <summary>The channel's tag for the login, such as "local_test".</summary>
    public required string ChannelId { get; init; }
    public required string Uid { get; init; }
    public required string Token { get; init; }
    public string? NickName { get; init; }

    /// <summary>In years; 0 where the channel gives none.</summary>
    public int Age { get; init; }
    public bool IsAdult { get; init; }
}
