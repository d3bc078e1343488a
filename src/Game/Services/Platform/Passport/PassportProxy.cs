using System.Collections;

namespace Thornveil.Platform;

/// <summary>
/// The requests to the account platform. Each is a routine for the asking panel to run; it tells the player what went wrong,
/// and answers once whether it has succeeded.
/// </summary>
public sealed class PassportProxy : ProxyBase
{
    const int Accepted = 1;

    /// <summary>For the codes -1, -2 and so on.</summary>
    static readonly string[] LoginRefusals = ["参数错误!", "账号不存在!", "账号禁用!", "密码不正确!"];

    /// <inheritdoc cref="LoginRefusals"/>
    static readonly string[] RegisterRefusals =
    [
        "参数错误", "账号已存在", "账号只能是字母和数字", "长度小于6", "长度大于20", "账号首位不能是数字", "检查账号是否可用错误",
        "密码长度小于6", "密码长度大于20", "有屏蔽字符", "检查密码是否可用错误", "注册账号错误",
    ];

    /// <param name="Refusal">The tip for a code other than <see cref="Accepted"/>.</param>
    sealed record Request(string Action, string Failed, string EmptyReply, Func<long, WebReply, string> Refusal);

    static readonly Request Login = new("doLoginServer", "Zenlo登录失败", "Zenlo登录失败，登录返回空数据!",
        (code, _) => $"Zenlo登录失败，{ReasonFor(code, LoginRefusals) ?? $"未知错误：{code}"}");

    static readonly Request Register = new("doRegister", "Zenlo注册账号失败", "Zenlo注册账号失败，返回空数据!",
        (code, _) => ReasonFor(code, RegisterRefusals) ?? $"Zenlo注册账号失败，未知错误：{code}");

    static readonly Request RealName = new("doSetForbidInfo", "Zenlo实名认证失败", "Zenlo实名认证失败，返回空数据!",
        (_, reply) => reply["msg"] == "" ? "Zenlo实名认证失败" : $"Zenlo实名认证失败:{reply["msg"]}");

    public static PassportProxy Instance => GetProxy<PassportProxy>();

    public IEnumerator PassportLogin(string acc, string pwd, Action<bool> onResult) =>
        Send(
            Login, [("act", acc), ("pwd", pwd)], onResult, reply => SignIn(acc, pwd, reply, IdentityCard.AgeOf(reply["idcard"])));

    /// <summary>A new account has not been verified.</summary>
    public IEnumerator PassportRegister(string acc, string pwd, Action<bool> onResult) =>
        Send(Register, [("act", acc), ("pwd", pwd)], onResult, reply => SignIn(acc, pwd, reply, age: null));

    /// <summary>The age comes from the number; the platform only has to accept it.</summary>
    public IEnumerator ReqRealName(string name, string idCard, Action<bool> onResult) =>
        Send(RealName, [("uid", AppData.channelUid), ("name", name), ("card_num", idCard)], onResult, _ =>
        {
            AppData.age = IdentityCard.AgeOf(idCard) ?? 0;
            TipsManager.GetInstance().AddTips("实名认证成功");
        });

    protected override void OnCreate() => cache = true;

    static IEnumerator Send(Request request, (string, string)[] fields, Action<bool> onResult, Action<WebReply> onAccepted)
    {
        var asking = WebReply.Ask(AppData.zenloUrl, [("c", "mobile_app"), ("a", request.Action), ("v", "json"), .. fields]);
        yield return asking;

        string? complaint = ComplaintAbout(asking.Result, request);
        if (complaint is null) onAccepted(asking.Result);
        else TipsManager.GetInstance().AddTips(complaint);
        onResult(complaint is null);
    }

    static string? ComplaintAbout(WebReply reply, Request request) => reply.Number("ret") switch
    {
        _ when reply.Error is not null => $"{request.Failed}，请检查网络后重新登录！({reply.Error})",
        _ when reply.Text == "" => request.EmptyReply,
        Accepted when request == RealName || reply["uid"] != "" => null,
        Accepted or null => $"{request.Failed}，返回的数据无法识别!",
        long code => request.Refusal(code, reply),
    };

    static string? ReasonFor(long code, string[] reasons) => code < 0 && code >= -reasons.Length ? reasons[-code - 1] : null;

    static void SignIn(string acc, string pwd, WebReply reply, int? age)
    {
        PassportMgrModel.Instance.AddPassport(acc, pwd);
        AppData.channelAccount = acc;
        AppData.channelUid = reply["uid"];
        AppData.channelToken = reply["token"];
        AppData.age = age ?? 0;
        if (age is not null) return;

        Debug.LogWarning($"无身份证号登录 acc = {acc}");
        ShowView(ViewName.PanelFcmRealNameTip);
    }
}
