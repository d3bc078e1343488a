using System.Collections;
using Engine.Scene;
using Thornveil.Platform;

namespace Thornveil;

/// <summary>A form with an account and a password.</summary>
public abstract class PassportForm : RequestForm
{
    protected delegate IEnumerator Request(string account, string password, Action<bool> onResult);

    protected void Submit(Request request)
    {
        if (Required("InputAccount", "账号") is { } account && Required("InputPassword", "密码") is { } password)
            Ask(onResult => request(account, password, onResult), CompleteLogin);
    }
}

public sealed class PanelPassportLogin : PassportForm
{
    protected override void OnCLK(SceneObject target)
    {
        switch (target.Name)
        {
            case "[CLK]BtnLogin": Submit(PassportProxy.Instance.PassportLogin); break;
            case "[CLK]BtnRegister": GoTo(nameof(PanelPassportRegister)); break;
            case "[CLK]BtnBack": OnEscape(); break;
        }
    }

    protected internal override void OnEscape() => GoTo(nameof(PanelLogin));
}

public sealed class PanelPassportRegister : PassportForm
{
    protected override void OnCLK(SceneObject target)
    {
        switch (target.Name)
        {
            case "[CLK]BtnRegister": Submit(PassportProxy.Instance.PassportRegister); break;
            case "[CLK]BtnBack": OnEscape(); break;
        }
    }

    protected internal override void OnEscape() => GoTo(nameof(PanelPassportLogin));
}
