using System.Collections;
using Engine.Scene;
using Engine.Storage;

namespace Thornveil;

// The limit on the play time of minors, and the clock that it goes by.
public sealed partial class Main
{
    /// <summary>The preference that names a web page whose answers carry a date. Without it nobody is asked.</summary>
    public const string TimeAddressKey = "TimeAddress";

    /// <summary>
    /// Passes the date of the network on as local time. When the request fails nothing is called, so never wait.
    /// </summary>
    public void FunctionWithWebTime(Action<DateTime> function) => StartRoutine(WebTimeSteps(function));

    static IEnumerator WebTimeSteps(Action<DateTime> function)
    {
        if (!Uri.TryCreate(Preferences.GetString(TimeAddressKey), UriKind.Absolute, out var address)) yield break;
        Log.Info($"开始获取服务器时间... 获取地址是: {address}");
        var date = WebTime.FetchDateHeader(address);
        yield return date;

        if (date.Result == "") Log.Error("没有获取到key为DATE对应的Value值...");
        else if (date.Result is { } header) function(WebTime.FormattingGMT(header));
    }
}
