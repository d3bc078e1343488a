using Engine.Scene;
using Thornveil.Platform;

namespace Thornveil;

/// <summary>Has the account platform verify the player's legal name and identity card, which tells his age.</summary>
public sealed class PanelRealName : RequestForm
{
    protected override void OnCLK(SceneObject target)
    {
        if (target.Name == "[CLK]BtnOK") Submit();
        else if (target.Name == "[CLK]BtnBack")
        {
            Main.Instance!.ResetLogin();
            HideSelf();
        }
    }

    void Submit()
    {
        if (Required("InputName", "姓名") is not { } name || Required("InputIdentityCard", "身份证") is not { } idCard) return;
        if (IdentityCard.AgeOf(idCard) is null) TipsManager.GetInstance().AddTips("身份证号码格式不正确");
        else Ask(onResult => PassportProxy.Instance.ReqRealName(name, idCard, onResult));
    }
}
