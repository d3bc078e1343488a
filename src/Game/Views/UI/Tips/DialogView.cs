using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>A question with up to two buttons, answered when it has closed.</summary>
public abstract class DialogView<TArgs> : ViewBase<TArgs> where TArgs : DialogArgs
{
    protected enum Answer { None, Left, Right }

    const string LeftButton = "[CLK]BtnLeft", RightButton = "[CLK]BtnRight";

    protected Answer Given { get; private set; }

    // It is filled before it pops up, so that it is never seen empty.
    protected override void OnAppearStart()
    {
        Given = Answer.None;
        ShowButton(RightButton, Args.RightLabel);
        ShowButton(LeftButton, Args.LeftLabel);
    }

    protected override void OnCLK(SceneObject target)
    {
        if (target.Name is LeftButton or RightButton) Give(target.Name == LeftButton ? Answer.Left : Answer.Right);
    }

    protected void Give(Answer answer)
    {
        Given = answer;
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
