using System.Collections;
using Engine.Scene;
using Engine.Storage;
using Thornveil.Platform;

namespace Thornveil;

// The limit on the play time of minors, and the clock that it goes by.
public sealed partial class Main
{
    /// <summary>The preference that names a web page whose answers carry a date. Without it nobody is asked.</summary>
    public const string TimeAddressKey = "TimeAddress";

    Routine? countdown;

    /// <summary>After this much real time the player is told to stop. It replaces a countdown that is running.</summary>
    public void StartFCMCountDown(float seconds)
    {
        countdown?.Stop();
        countdown = StartRoutine(CountdownSteps(seconds));
    }

    /// <summary>Passes the date of the network on as local time.</summary>
    public void FunctionWithWebTime(Action<DateTime> function, Action? onFailure = null) =>
        StartRoutine(WebTimeSteps(function, onFailure));

    static IEnumerator CountdownSteps(float seconds)
    {
        yield return Wait.RealSeconds(seconds);
        // An adult may have signed in since.
        if (AppData.age < AppData.AdultAge) new FcmQuitTipArgs(PlayTimeRules.TimeIsUp(AppData.age)).Show();
    }

    static IEnumerator WebTimeSteps(Action<DateTime> function, Action? onFailure)
    {
        if (!Uri.TryCreate(Preferences.GetString(TimeAddressKey), UriKind.Absolute, out var address))
        {
            onFailure?.Invoke();
            yield break;
        }

        Log.Info($"开始获取服务器时间... 获取地址是: {address}");
        var date = WebTime.FetchDateHeader(address);
        yield return date;

        if (date.Result == "") Debug.LogError("没有获取到key为DATE对应的Value值...");
        if (date.Result is { Length: > 0 } header) function(WebTime.FormattingGMT(header));
        else onFailure?.Invoke();
    }
}
