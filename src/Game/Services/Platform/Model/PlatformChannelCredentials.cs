using System.Runtime.CompilerServices;
using System.Xml.Linq;
using Engine.Resources;

namespace Thornveil.Platform;

/// <summary>
/// The ids, keys and switches of a publisher's build: one XML element for each, named like its property here. None is ever
/// logged.
/// </summary>
public sealed class PlatformChannelCredentials(XElement values)
{
    public const string ResourcesPath = "Platform/PlatformChannelCredentials";

    public string Hykb_Android_GameId => Text();
    public string Hykb_Android_UmengAppKey => Text();

    public string TapTap_Android_ClientId => Text();
    public string TapTap_Android_ClientToken => Text();
    public string TapTap_Android_CloudArchiveName => Text("main_save");
    public bool TapTap_Android_ComplianceShowSwitchAccount => IsOn();

    public string Bugly_Android_AppId => Text();
    public string Bugly_Android_Channel => Text();
    public bool Bugly_EnableDebugLog => IsOn();
    public bool Bugly_EnableInEditor => IsOn();
    public bool Bugly_EnableScriptExceptionReport => IsOn();

    public string WordCheck_AppId => Text();
    public string WordCheck_Secret => Text();

    /// <summary>Null for a build without credentials.</summary>
    public static PlatformChannelCredentials? LoadOrDefault() =>
        Assets.Find<XDocument>(ResourcesPath)?.Root is { } values ? new(values) : null;

    public bool IsTapTapAndroidConfigured() => TapTap_Android_ClientId != "" && TapTap_Android_ClientToken != "";
    public bool IsHykbAndroidConfigured() => Hykb_Android_GameId != "";
    public bool IsHykbUmengConfigured() => Hykb_Android_UmengAppKey != "";
    public bool IsBuglyAndroidConfigured() => Bugly_Android_AppId != "";

    string Text(string fallback = "", [CallerMemberName] string name = "") =>
        values.Element(name)?.Value.Trim() is { Length: > 0 } text ? text : fallback;

    bool IsOn([CallerMemberName] string name = "") => !bool.TryParse(Text(name: name), out bool isOn) || isOn;
}
