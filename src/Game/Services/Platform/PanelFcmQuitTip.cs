using System.Collections;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

public sealed record FcmQuitTipArgs(string Text) : ViewArgs(nameof(PanelFcmQuitTip));

/// <summary>Tells a minor that his time is over. There is no way back into the game.</summary>
public sealed class PanelFcmQuitTip : ViewBase<FcmQuitTipArgs>
{
    const float SecondsToQuit = 0.5f;

    protected override void OnAppearStart()
    {
        base.OnAppearStart();
        Find<Label>("descT").Text = Args.Text;
    }

    protected override void OnCLK(SceneObject target) => StartRoutine(QuitSteps());

    IEnumerator QuitSteps()
    {
        yield return Wait.RealSeconds(SecondsToQuit);
        Main.Instance?.QuitGame();
        HideSelf();
    }
}
