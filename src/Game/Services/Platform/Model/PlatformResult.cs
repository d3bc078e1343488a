namespace Thornveil.Platform;

/// <summary>How an operation of a channel ended. Codes that a publisher's SDK reports are passed on as they are.</summary>
public readonly record struct PlatformResult(bool Success, int Code, string? Message)
{
    /// <summary>The code of a failure that has none of its own.</summary>
    public const int Failed = -1;

    public static PlatformResult Ok(string? message = null) => new(true, 0, message);
    public static PlatformResult Fail(int code, string? message) => new(false, code, message);
    public static PlatformResult Fail(string? message) => Fail(Failed, message);
}

public static class LoginCode
{
    public const int Cancelled = -2, TimedOut = -3;
}

public static class CloudCode
{
    public const int Busy = -2, TooSoon = -3, LocalIsNewer = -4, NotSignedIn = 300001;
}
