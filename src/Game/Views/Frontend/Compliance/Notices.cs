using Engine.Interface;
using Engine.Scene;
using Thornveil.Platform;

namespace Thornveil;

public sealed record FcmTipArgs(string Text) : ViewArgs(nameof(PanelFcmTip));

/// <summary>Tells a minor how long he may play today.</summary>
public sealed class PanelFcmTip : ViewBase<FcmTipArgs>
{
    protected override void OnAppearStart() => Find<Label>("descT").Text = Args.Text;
    protected override void OnCLK(SceneObject target) => HideSelf();
}

/// <summary>What the law says about minors, on the way to the real-name form.</summary>
public sealed class PanelFcmRealNameTip : ViewBase
{
    const string Notice =
        "如果您是未成年人，请在家长监督下填写自己真实的身份证信息，根据国家新闻出版署《关于防止未成年人沉迷网络游戏的通知》"
        + "《关于进一步严格管理\u00A0切实防止未成年人沉迷网络游戏的通知》，对您有以下限制：\n"
        + "游戏登录\n"
        + "1、未满8周岁的未成年人用户不能登录。\n"
        + "2、8周岁以上未满18周岁的未成年人用户仅可在每周五、六、日和法定节假日的每日20时至21时登录游戏1小时，其他时间不可登录游戏。\n"
        + "游戏充值\n"
        + "1、未满8周岁的用户不得提供游戏充值服务。\n"
        + "2、8周岁以上未满16周岁的用户，单次充值金额不得超过50元人民币，每月充值金额累计不得超过200元人民币。\n"
        + "3、16周岁以上未满18周岁的用户，单次充值金额不得超过100元人民币，每月充值金额累计不得超过400元人民币。";

    protected override void OnInitDone() => Find<Label>("Scroll View/Viewport/Content/descT").Text = Notice;

    protected override void OnCLK(SceneObject target)
    {
        ShowView(nameof(PanelRealName));
        HideSelf();
    }
}

/// <summary>Whom the game suits.</summary>
public sealed class PanelHykbAgeIdentification : ViewBase
{
    protected override void OnCLK(SceneObject target) => HideSelf();
}

/// <summary>The consent that the game box asks for at the first start.</summary>
public sealed class PanelHykbFirstOpenGame : ViewBase
{
    protected override void OnCLK(SceneObject target)
    {
        var sdk = SDKInteractive.GetInstance();
        switch (target.Name)
        {
            case "[CLK]UserPrivacy": sdk.OpenGameUserPrivacyUrl(); break;
            case "[CLK]UserServices1" or "[CLK]UserServices2": sdk.OpenGameUserServicesUrl(); break;
            case "[CLK]BtnOk" or "[CLK]BtnNo":
                HideSelf();
                sdk.OnFirstOpenGameAgreement(agree: target.Name == "[CLK]BtnOk");
                break;
        }
    }
}
