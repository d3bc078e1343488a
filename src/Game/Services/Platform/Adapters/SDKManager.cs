namespace Thornveil.Platform;

public sealed record SDKRoleInfo(string ServerId, string ServerName, string RoleId, string RoleName, int RoleLevel);

/// <summary>The entry for a publisher's own code that expects one flat service. It is the same for every channel.</summary>
public static class SDKManager
{
    /// <summary>The game box's build runs on the local channel.</summary>
    public static ChannelType ChannelType => PlatformSDKFacade.ActiveChannelId switch
    {
        PlatformChannelId.Hykb => ChannelType.Local,
        var id => ChannelTypeExtensions.FromPlatformChannelId(id),
    };

    public static bool IsInitialized => PlatformSDKFacade.IsReady;

    public static void Init(ResultCallback? callback) => PlatformSDKFacade.Bootstrap(callback);
    public static void Login(UserCallback? callback) => PlatformSDKFacade.Login(callback);
    public static void Logout(ResultCallback? callback) => PlatformSDKFacade.Logout(callback);
    public static void CloudSave(ResultCallback? callback) => PlatformSDKFacade.UploadCloudSave(callback);
    public static void CloudLoad(ResultCallback? callback) =>
        PlatformSDKFacade.DownloadCloudSave(callback, overwriteLocal: false);

    public static void UploadRole(SDKRoleInfo? role, ResultCallback? callback)
    {
        if (role is not null) Debug.Log($"[SDK] UploadRole {role.RoleId} lv={role.RoleLevel}");
        callback?.Invoke(PlatformResult.Ok());
    }
}

/// <summary>
/// The entry for a publisher's own code that wants a plain yes or no, from the channel or else from the adapter.
/// </summary>
public sealed class LegacySDKBridge : CSharpSingle<LegacySDKBridge>
{
    Action<bool>? onInit, onLogin;

    public bool UseNewFramework { get; set; } = true;

    static SDKInteractive Adapter => SDKInteractive.GetInstance();

    public void Init(Action<bool>? onResult)
    {
        if (UseNewFramework)
        {
            PlatformSDKFacade.Bootstrap(result => onResult?.Invoke(result.Success));
            return;
        }

        Adapter.onInitResult -= onInit;
        Adapter.onInitResult += onResult;
        onInit = onResult;
        Adapter.Init();
    }

    public void Login(Action<bool>? onResult)
    {
        if (UseNewFramework)
        {
            PlatformSDKFacade.Login((result, _) => onResult?.Invoke(result.Success));
            return;
        }

        Adapter.onLoginResult -= onLogin;
        Adapter.onLoginResult += onResult;
        onLogin = onResult;
        Adapter.Login();
    }

    public void Logout()
    {
        if (UseNewFramework) PlatformSDKFacade.Logout(null);
        else Adapter.Logout();
    }
}
