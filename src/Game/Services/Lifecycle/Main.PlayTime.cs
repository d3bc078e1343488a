using System.Collections;
using Engine.Scene;
using Engine.Storage;

namespace Thornveil;

// The limit on the play time of minors, and the clock that it goes by.
public sealed partial class Main
{
    /// <summary>The preference that names a web page whose answers carry a date. Without it nobody is asked.</summary>
    public const string TimeAddressKey = "TimeAddress";

    const int FirstAgeOfOlderMinors = 16;

    Routine? countdown;

    /// <summary>After so much game time the player is told to stop. It replaces a countdown that is running.</summary>
    public void StartFCMCountDown(float seconds)
    {
        countdown?.Stop();
        countdown = StartRoutine(CountdownSteps(seconds));
    }

    /// <summary>
    /// Passes the date of the network on as local time. When the request fails nothing is called, so never wait.
    /// </summary>
    public void FunctionWithWebTime(Action<DateTime> function) => StartRoutine(WebTimeSteps(function));

    static IEnumerator CountdownSteps(float seconds)
    {
        yield return Wait.Seconds(seconds);
        string ages = AppData.age < FirstAgeOfOlderMinors ? "8周岁以上未满16周岁" : "16周岁以上未满18周岁";
        new FcmQuitTipArgs($"您属于{ages}的用户，已被纳入防沉迷系统，仅周五、周六、周日和法定节假日每日20时至21时可进行游戏，"
            + "目前已超出健康游戏体验时间，将强制游戏下线。").Show();
    }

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
