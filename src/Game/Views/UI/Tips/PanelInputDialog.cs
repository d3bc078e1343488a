using Engine.Input;
using Engine.Interface;

namespace Thornveil;

/// <summary>Asks for one line. Enter is its right button; a touch beside it closes it without an answer.</summary>
public sealed class PanelInputDialog : DialogView<InputDialogArgs>
{
    const int LongestPublicText = 50;

    InputField inputField = null!;

    protected override void OnInitDone()
    {
        inputField = Find<InputField>("InputField");
        inputField.Submitted += () => Give(Answer.Right);
    }

    protected override void OnAppearStart()
    {
        base.OnAppearStart();
        inputField.Limit = Args.IsPublic ? LongestPublicText : 0;
        inputField.KeepsLineBreaks = Args.IsPublic;
        inputField.Text = Args.Prefill ? Args.Content : "";
        if (Args.Content is { } hint) inputField.Placeholder!.Text = hint;
        if (!Args.IsPublic) return;

        var mask = FilterHelper.CreateLiveMaskListener(inputField, minMatchLength: 1);
        Listen(inputField, nameof(inputField.ValueChanged), mask);
    }

    protected override void OnAppearDone() => inputField.Activate();

    // A press beside the field has taken the keys from it.
    protected override void OnUpdate()
    {
        if (state == VState.appeared && !TextInput.WasActive && Keyboard.WasEnterPressed) Give(Answer.Right);
    }

    protected override void End(InputDialogArgs question, Answer given)
    {
        if (given == Answer.None) return;
        string? written = given == Answer.Right ? inputField.Text : null;
        TraceIfUnheard(question.CallBack);
        question.CallBack?.Invoke(question.CallBackTarget, written, question.FollowData);
    }
}
