namespace Thornveil.Platform;

/// <summary>For a build that wants its channel before the login panel asks: the channel runs as long as this lives.</summary>
public sealed class PlatformBootstrap : MonoSingle<PlatformBootstrap>
{
    protected override void OnCreate() => PlatformSDKFacade.Bootstrap(result =>
    {
        if (!result.Success) Debug.LogError($"[PlatformSDK] Bootstrap failed {result.Message}");
    });

    protected override void OnDestroy() => PlatformSDKFacade.Shutdown();
}
