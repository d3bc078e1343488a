using Engine.Interface;

namespace Thornveil;

/// <summary>A message or question.</summary>
public abstract class AlertView : DialogView<AlertArgs>
{
    protected Label ContentText => Find<Label>("Text");

    protected abstract Answer Yes { get; }

    protected override void OnAppearStart()
    {
        base.OnAppearStart();
        ContentText.Text = Args.Content;
    }

    protected override void End(AlertArgs question, Answer given)
    {
        TraceIfUnheard(question.CallBack);
        question.CallBack?.Invoke(question.CallBackTarget, given == Yes, question.FollowData);
    }
}

/// <summary>Yes is on the right, and every other way of closing it is a no.</summary>
public sealed class PanelAlert : AlertView
{
    const float LongMessageFontSize = 26;

    static readonly Rect LongMessageArea = Rect.FromCenter(new(0, 40), new(520, 220));

    protected override Answer Yes => Answer.Right;

    /// <summary>Changes the words of an alert that is open.</summary>
    public void SetContentText(string? content, bool fitLongMessage = false)
    {
        if (!inited) return;
        var label = ContentText;
        label.Text = content;
        if (!fitLongMessage) return;
        label.Wrap = true;
        label.FontSize = LongMessageFontSize;
        label.Box.SizeDelta = LongMessageArea.Size;
        label.Box.AnchoredPosition = LongMessageArea.Center;
    }

    protected override void OnAppearStart()
    {
        base.OnAppearStart();
        bgClickCloseDisable = Args.StaysOpen;
    }

    protected internal override void OnEscape()
    {
        // Where the one button does nothing but close it, Esc decides nothing either.
        if (!Args.StaysOpen || Args is { RightLabel: not null, LeftLabel: null, CallBack: null }) HideSelf();
    }
}

/// <summary>Yes is on the left. A caller may act on a no as well, so nothing but a button gives an answer.</summary>
public class PanelAlertLeftOk : AlertView
{
    protected override Answer Yes => Answer.Left;

    protected override void End(AlertArgs question, Answer given)
    {
        if (given != Answer.None) base.End(question, given);
    }
}

public sealed class PanelAlertLargeLeftOK : PanelAlertLeftOk;
