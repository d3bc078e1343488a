using System.Collections;

namespace Thornveil.Platform;

/// <summary>Signs in with a passport of the account platform; the passport panels report back.</summary>
public sealed class SDKInteractive_Zenlo : SDKInteractive
{
    public override void Init() => OnInitSDK(true);

    public override void Login()
    {
        int remembered = PassportMgrModel.Instance.list.Count;
        Debug.LogWarning($"PassportMgrModel.listCount=({remembered})");
        Facade.Instance.ViewCore.ShowView(remembered > 0 ? ViewName.PanelPassportSelect : ViewName.PanelPassportLogin);
    }

    public override void OpenGameUserPrivacyUrl() => WebPage.PassportPrivacy.Open();
    public override void OpenGameUserServicesUrl() => WebPage.PassportServices.Open();

    public override IEnumerator FilterSensitiveWords(string content, Action<int, bool>? resultCallBack)
    {
        yield return null;
        resultCallBack?.Invoke(Success, FilterHelper.HaveIllegalChar(content));
    }
}
