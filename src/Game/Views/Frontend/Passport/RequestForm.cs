using System.Collections;
using Engine.Interface;
using Thornveil.Platform;

namespace Thornveil;

/// <summary>A panel that asks the account platform, one request at a time, and closes when that has succeeded.</summary>
public abstract class RequestForm : ViewBase
{
    bool isAsking;

    /// <summary>Null, with a tip, when nothing is written there.</summary>
    protected string? Required(string field, string word)
    {
        string text = Find<InputField>(field).Text;
        if (text != "") return text;
        TipsManager.GetInstance().AddTips($"{word}不能为空");
        return null;
    }

    protected void Ask(Func<Action<bool>, IEnumerator> request, Action? onSuccess = null)
    {
        if (isAsking) return;
        isAsking = true;
        StartRoutine(request(isSuccess =>
        {
            isAsking = false;
            if (!isSuccess) return;
            onSuccess?.Invoke();
            HideSelf();
        }));
    }

    /// <summary>Leaves for another panel. A request that is under way is forgotten.</summary>
    protected void GoTo(string view)
    {
        StopAllRoutines();
        ShowView(view);
        HideSelf();
    }

    /// <summary>Completes the login with the passport that the platform has just accepted.</summary>
    protected static void CompleteLogin()
    {
        SDKInteractive.GetInstance().LoginSdkOK(AppData.channelUid, AppData.channelToken);
        Debug.LogWarning($"[Passport] channel={AppData.channel} uid={AppData.channelUid}");
    }
}
