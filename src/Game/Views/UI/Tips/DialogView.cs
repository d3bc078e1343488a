using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>
/// A question with up to two buttons, answered when it has closed.
/// Arguments: the words, the right label, the left label, the callback, its target, its follow data.
/// </summary>
public abstract class DialogView : ViewBase
{
    protected enum Answer { None, Left, Right }

    const string LeftButton = "[CLK]BtnLeft", RightButton = "[CLK]BtnRight";

    protected Answer Given { get; private set; }
    protected string? Content => Arg<object>(0)?.ToString();
    protected SceneObject? CallBackTarget => Arg<SceneObject>(4);
    protected object?[]? FollowData => Arg<object?[]>(5);

    // It is filled before it pops up, so that it is never seen empty.
    protected override void OnAppearStart()
    {
        Given = Answer.None;
        ShowButton(RightButton, Arg<string>(1));
        ShowButton(LeftButton, Arg<string>(2));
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

    protected T? CallBack<T>() where T : Delegate
    {
        if (Arg<T>(3) is null) Debug.Log("call back is nil");
        return Arg<T>(3);
    }

    void ShowButton(string name, string? label)
    {
        Find($"BtnGroup/{name}").Active = label is not null;
        Find<Label>($"BtnGroup/{name}/Text").Text = label;
    }
}
