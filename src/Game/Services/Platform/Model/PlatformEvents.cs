namespace Thornveil.Platform;

/// <summary>What the channel has answered, success or not. Raised on the main thread, before the caller hears of it.</summary>
[ResetWithGame]
public static class PlatformEvents
{
    public static event ResultCallback? OnInitialized;
    public static event UserCallback? OnLogin;
    public static event ResultCallback? OnLogout;
    public static event UserCallback? OnSwitchAccount;

    public static void RaiseInitialized(PlatformResult result) => OnInitialized?.Invoke(result);
    public static void RaiseLogin(PlatformResult result, PlatformUser? user) => OnLogin?.Invoke(result, user);
    public static void RaiseLogout(PlatformResult result) => OnLogout?.Invoke(result);
    public static void RaiseSwitchAccount(PlatformResult result, PlatformUser? user) => OnSwitchAccount?.Invoke(result, user);

    public static void ClearAll()
    {
        OnInitialized = null;
        OnLogin = null;
        OnLogout = null;
        OnSwitchAccount = null;
    }
}
