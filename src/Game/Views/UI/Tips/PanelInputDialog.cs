using Engine.Input;
using Engine.Interface;

namespace Thornveil;

/// <summary>
/// Asks for one line; the words stand in it as a hint. Two further arguments: the line begins with those words; what is
/// written is for others to read, and so is kept short. Enter is its right button; a touch beside it
/// closes it without an answer.
/// </summary>
public sealed class PanelInputDialog : DialogView
{
    const int PrefillArgIndex = 6, PublicArgIndex = 7, LongestPublicText = 50;

    InputField inputField = null!;

    protected override void OnInitDone()
    {
        inputField = Find<InputField>("InputField");
        inputField.EditEnded += _ =>
        {
            if (Keyboard.WasPressed(Key.Enter) || Keyboard.WasPressed(Key.KeypadEnter)) Give(Answer.Right);
        };
    }

    protected override void OnAppearStart()
    {
        base.OnAppearStart();
        inputField.Limit = Arg<bool>(PublicArgIndex) ? LongestPublicText : 0;
        inputField.Text = Arg<bool>(PrefillArgIndex) ? Content : "";
        if (Content is { } hint) inputField.Placeholder!.Text = hint;
    }

    protected override void OnAppearDone() => inputField.Activate();

    protected override void OnDisappearDone()
    {
        if (Given == Answer.None) return;
        string? written = Given == Answer.Right ? inputField.Text : null;
        CallBack<TipsManager.OnInputDialogCallBack>()?.Invoke(CallBackTarget, written, FollowData);
    }
}
