using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>
/// A question with up to two buttons, answered when it has closed. One that another replaces ends as if it had been closed
/// without a button.
/// </summary>
public abstract class DialogView<TArgs> : ViewBase<TArgs> where TArgs : DialogArgs
{
    protected enum Answer { None, Left, Right }

    const string LeftButton = "[CLK]BtnLeft", RightButton = "[CLK]BtnRight";

    /// <summary>What is being asked; null once that has ended.</summary>
    TArgs? open;

    Answer given;

    /// <summary>Tells whoever has asked.</summary>
    protected abstract void End(TArgs question, Answer given);

    // It is filled before it pops up, so that it is never seen empty.
    protected override void OnAppearStart()
    {
        var replaced = open;
        open = Args;
        given = Answer.None;
        ShowButton(RightButton, Args.RightLabel);
        ShowButton(LeftButton, Args.LeftLabel);
        if (replaced is not null) End(replaced, Answer.None);
    }

    protected override void OnLateUpdate()
    {
        if (open?.Tile is { IsStillInReach: false }) Give(Answer.None);
    }

    protected override void OnDisappearDone()
    {
        var ended = open;
        open = null;
        if (ended is not null) End(ended, given);
    }

    protected override void OnCLK(SceneObject target)
    {
        if (target.Name is LeftButton or RightButton) Give(target.Name == LeftButton ? Answer.Left : Answer.Right);
    }

    protected void Give(Answer answer)
    {
        given = answer;
        HideSelf();
    }

    protected static void TraceIfUnheard(Delegate? callBack)
    {
        if (callBack is null) Debug.Log("call back is nil");
    }

    void ShowButton(string name, string? label)
    {
        Find($"BtnGroup/{name}").Active = label is not null;
        Find<Label>($"BtnGroup/{name}/Text").Text = label;
    }
}
