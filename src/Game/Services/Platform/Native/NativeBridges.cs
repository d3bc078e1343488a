using Engine.Storage;

namespace Thornveil.Platform;

/// <summary>Static methods of the Java class that the game's own Android part provides.</summary>
public static class AndroidNativeBridge
{
    public static string BridgeClass => Preferences.GetString("AndroidBridgeClass");

    public static bool IsAvailable() =>
        NativeSdks.Try($"[{nameof(AndroidNativeBridge)}] ", () => NativeSdks.Android.OpenClass(BridgeClass).Dispose()).Success;

    public static T? Call<T>(string method, params object?[] args) => (T?)Call(method, args);

    public static object? Call(string method, params object?[] args)
    {
        using var bridge = NativeSdks.Android.OpenClass(BridgeClass);
        return bridge.Call(method, args);
    }
}

/// <summary>The activity of the game box's review build.</summary>
public static class HykbShenHeSDK
{
    public static void Init() => Call(nameof(Init));
    public static void Login() => Call(nameof(Login));
    public static void Logout() => Call(nameof(Logout));

    static void Call(string method)
    {
        using var activityClass = NativeSdks.Android.OpenClass("com.shenhe.ReviewActivity");
        using var activity = (IJavaObject)activityClass.Field("currentActivity")!;
        activity.Call(method);
    }
}

/// <summary>There is no iOS part yet: each call only says so in the log.</summary>
public static class IOSNativeBridge
{
    public static void Init(string appKey) => Note("Init stub ");
    public static void Login() => Note("Login stub");
    public static void Logout() => Note("Logout stub");

    static void Note(string text) => Debug.Log($"[{nameof(IOSNativeBridge)}] {text}");
}
