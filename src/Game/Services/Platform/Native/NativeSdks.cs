namespace Thornveil.Platform;

/// <summary>
/// Third-party code that the game calls. A desktop has none, so each is null unless a build binds it before the title shows.
/// </summary>
public sealed class NativeSdks : CSharpSingle<NativeSdks>
{
    public ITapTapSdk? BoundTapTap { get; set; }
    public IAndroidBridge? BoundAndroid { get; set; }
    public IHykbSdk? BoundHykb { get; set; }
    public IUmengSdk? BoundUmeng { get; set; }

    // One that is absent fails as any of their calls may, by throwing, and so needs no handling of its own.
    public static ITapTapSdk TapTap => Instance.BoundTapTap ?? throw Absent("TapTap SDK");
    public static IAndroidBridge Android => Instance.BoundAndroid ?? throw Absent("Android");
    public static IHykbSdk Hykb => Instance.BoundHykb ?? throw Absent("Hykb SDK");
    public static IUmengSdk Umeng => Instance.BoundUmeng ?? throw Absent("Umeng SDK");

    /// <summary>Makes a call that may throw anything. A failure is logged as a warning after the given words.</summary>
    public static PlatformResult Try(string warning, Action call)
    {
        try
        {
            call();
            return PlatformResult.Ok();
        }
        catch (Exception failure)
        {
            Debug.LogWarning(warning + failure.Message);
            return PlatformResult.Fail(failure.Message);
        }
    }

    static PlatformNotSupportedException Absent(string name) => new($"{name} 在当前平台不可用");
}
