namespace Thornveil.Platform;

/// <summary>
/// Sends the game's errors to the crash-report library of an Android build. Without an id for it nothing is sent.
/// </summary>
public sealed class BuglyCrashReporter : CSharpSingle<BuglyCrashReporter>
{
    const string CrashReportClassName = "com.tencent.bugly.crashreport.CrashReport";
    const int ScriptErrorCategory = 4;

    /// <summary>Null until the library has started. Errors come from any thread, so they do not look it up.</summary>
    volatile IAndroidBridge? android;

    public bool IsInitialized => android is not null;

    public void TryInit()
    {
        if (IsInitialized) return;
        if (PlatformChannelCredentials.LoadOrDefault() is not { } credentials)
            Debug.Log("[Bugly] PlatformChannelCredentials 未找到，跳过 Bugly 初始化");
        else if (!credentials.IsBuglyAndroidConfigured())
            Inform(credentials, "Bugly AppId 未配置，请在 PlatformChannelCredentials 填写 Bugly_Android_AppId");
        else if (TryStartLibrary(credentials))
        {
            android = NativeSdks.Android;
            if (credentials.Bugly_EnableScriptExceptionReport) Log.Message += ReportIfError;
            Inform(credentials, "Bugly Android 初始化成功");
        }
    }

    public void SetUserId(string? userId)
    {
        if (!string.IsNullOrEmpty(userId)) NativeSdks.Try("[Bugly] SetUserId 失败: ", () => Call("setUserId", userId));
    }

    public void ReportException(Exception? exception, string? extraMessage = null)
    {
        if (exception is null) return;
        string reason = string.IsNullOrEmpty(extraMessage) ? exception.Message : $"{extraMessage}: {exception.Message}";
        Report(exception.GetType().FullName ?? "Unknown", reason, exception.StackTrace ?? "");
    }

    public void TestJavaCrash()
    {
        if (IsInitialized) Call("testJavaCrash");
        else Debug.LogWarning("[Bugly] 未初始化，无法 testJavaCrash");
    }

    public void Shutdown()
    {
        Log.Message -= ReportIfError;
        android = null;
    }

    public override void Dispose()
    {
        Shutdown();
        base.Dispose();
    }

    static bool TryStartLibrary(PlatformChannelCredentials credentials)
    {
        try
        {
            using var activity = NativeSdks.Android.CurrentActivity();
            using var context = (IJavaObject)activity.Call("getApplicationContext")!;
            using var library = NativeSdks.Android.OpenClass(CrashReportClassName);
            library.Call("setCollectPrivacyInfo", context, false);
            library.Call("enableObtainId", context, true);
            library.Call("initCrashReport", context, credentials.Bugly_Android_AppId, credentials.Bugly_EnableDebugLog);
            library.Call("setAppChannel", context, ChannelName(credentials));
            library.Call("setAppVersion", context, AppData.versionName);
            library.Call("setDeviceId", context, PhysicalNetworkInterface.mac);
            return true;
        }
        catch (Exception failure)
        {
            Debug.LogError($"[Bugly] 初始化失败: {failure}");
            return false;
        }
    }

    static string ChannelName(PlatformChannelCredentials credentials) => credentials.Bugly_Android_Channel != ""
        ? credentials.Bugly_Android_Channel
        : BuildActiveChannel.Load()?.ToString().ToLowerInvariant() ?? "default";

    static void Inform(PlatformChannelCredentials credentials, string message)
    {
        if (credentials.Bugly_EnableDebugLog || credentials.Bugly_EnableInEditor) Debug.Log($"[Bugly] {message}");
    }

    void ReportIfError(LogMessage message)
    {
        if (message.Level == LogLevel.Error) Report(message.Stack == "" ? "Error" : "Exception", message.Text, message.Stack);
    }

    void Report(string name, string reason, string stack) =>
        NativeSdks.Try("[Bugly] postException 失败: ", () => Call("postException", ScriptErrorCategory, name, reason, stack, null));

    void Call(string method, params object?[] args)
    {
        using var library = android?.OpenClass(CrashReportClassName);
        library?.Call(method, args);
    }
}
