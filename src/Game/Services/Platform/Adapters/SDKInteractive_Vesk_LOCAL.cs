using Thornveil.Platform.Channels;

namespace Thornveil.Platform;

/// <summary>Signs in at once as this device, without starting any channel.</summary>
public sealed class SDKInteractive_Vesk_LOCAL : SDKInteractive
{
    public override void Init()
    {
        BuglyCrashReporter.Instance.TryInit();
        OnInitSDK(true);
    }

    public override void Login()
    {
        Debug.LogWarning("[白包模式] 自动登录，跳过SDK验证");
        AppData.age = AppData.AdultAge;
        string token = $"test_token_{LocalPlatformChannel.DrawTokenNumber()}";
        LoginSdkOK($"local_test_{PhysicalNetworkInterface.mac}", token, LocalPlatformChannel.Tag);
    }
}
