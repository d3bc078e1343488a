using Engine.Interface;
using Engine.Scene;
using Thornveil.Platform;
using Vesk.Utils.Components;

namespace Thornveil;

/// <summary>Signs in with one of the accounts that this device remembers.</summary>
public sealed class PanelPassportSelect : RequestForm
{
    Label accountText = null!;
    SceneObject pullDownGo = null!;
    ScrollView pullDownScrollView = null!;

    static PassportMgrModel Remembered => PassportMgrModel.Instance;

    protected override void OnInitDone()
    {
        accountText = Find<Label>("Account/Text");
        pullDownGo = Find("AccountPulldown");
        pullDownScrollView = Find<ScrollView>("AccountPulldown/ScrollView");
        pullDownScrollView.onItemUpdate = (row, index) =>
            row.Find("Text")!.Get<Label>()!.Text = Remembered.list.ElementAtOrDefault(index)?.passport;
        pullDownScrollView.onItemClick = OnRowClicked;
        accountText.Text = AppData.channelAccount != "" ? AppData.channelAccount : Remembered.list.FirstOrDefault()?.passport;
    }

    protected override void OnCLK(SceneObject target)
    {
        switch (target.Name)
        {
            case "[CLK]BtnLogin": SignIn(accountText.Text); break;
            case "[CLK]OpenPulldown": ShowPullDown(!pullDownGo.Active); break;
            case "[CLK]BtnBack": OnEscape(); break;
        }
    }

    protected internal override void OnEscape() => GoTo(nameof(PanelPassportLogin));

    void SignIn(string account)
    {
        if (account == AppData.channelAccount && AppData.channelToken != "") Admit();
        else if (account == PhysicalNetworkInterface.mac) AdmitGuest(account);
        else if (Remembered.GetPassport(account) is not { } known) GoTo(nameof(PanelPassportLogin));
        else Ask(onResult => PassportProxy.Instance.PassportLogin(known.passport, known.password, onResult), CompleteLogin);
    }

    /// <summary>Nobody has verified a guest, and nothing of whoever was signed in before holds for him.</summary>
    void AdmitGuest(string device)
    {
        Remembered.AddPassport(device, null);
        AppData.ForgetAll();
        AppData.channelAccount = AppData.channelUid = device;
        Admit();
    }

    void Admit()
    {
        HideSelf();
        SDKInteractive.GetInstance().LoginIsSuccess(true);
    }

    void ShowPullDown(bool isShown)
    {
        pullDownGo.Active = isShown;
        if (isShown) pullDownScrollView.New(Remembered.list.Count, resetContentPos: false);
    }

    void OnRowClicked(SceneObject part, int index)
    {
        if (Remembered.list.ElementAtOrDefault(index)?.passport is not { } account) return;
        if (part.Name == "Delete") Forget(account);
        else
        {
            accountText.Text = account;
            ShowPullDown(false);
        }
    }

    void Forget(string account)
    {
        Remembered.DelPassport(account);
        if (Remembered.list is not [var first, ..]) GoTo(nameof(PanelPassportLogin));
        else if (accountText.Text == account) accountText.Text = first.passport;
        ShowPullDown(Remembered.list.Count > 0);
    }
}
