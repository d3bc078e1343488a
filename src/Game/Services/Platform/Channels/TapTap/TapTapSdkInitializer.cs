namespace Thornveil.Platform.Channels;

/// <summary>Starts the SDK, which outlives the channels that use it, and listens to what it says unasked.</summary>
public sealed class TapTapSdkInitializer : CSharpSingle<TapTapSdkInitializer>
{
    const int WantsToSwitchAccount = 1001;

    public bool IsInitialized { get; private set; }

    /// <summary>Once; after a failure the next call tries again.</summary>
    public PlatformResult Initialize(PlatformChannelCredentials credentials)
    {
        if (IsInitialized) return PlatformResult.Ok();
        try
        {
            var sdk = NativeSdks.TapTap;
            sdk.Start(new()
            {
                ClientId = credentials.TapTap_Android_ClientId,
                ClientToken = credentials.TapTap_Android_ClientToken,
                Logs = Developer.IsOn,
                ShowsSwitchAccount = credentials.TapTap_Android_ComplianceShowSwitchAccount,
                EventChannel = TapTapPlatformChannel.Tag,
            });
            sdk.RegisterComplianceHandler((code, message) =>
                PlatformServiceHost.RunOnMainThread(() => OnComplianceResult(code, message)));
            sdk.RegisterCloudSaveHandler(code => Debug.Log($"[TapCloudSave] OnResult code={code}"));
            IsInitialized = true;
            return PlatformResult.Ok();
        }
        catch (Exception failure)
        {
            Debug.LogError(failure);
            return PlatformResult.Fail(failure.Message);
        }
    }

    static void OnComplianceResult(int code, string? message)
    {
        Debug.Log($"[TapCompliance] code={code} msg={message}");
        if (code == WantsToSwitchAccount) PlatformEvents.RaiseSwitchAccount(PlatformResult.Ok(), null);
    }
}
