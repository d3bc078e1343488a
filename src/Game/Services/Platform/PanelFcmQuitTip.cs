using System.Collections;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>Tells a minor that his time is over; its argument is the text. There is no way back into the game.</summary>
public sealed class PanelFcmQuitTip : ViewBase
{
    const float SecondsToQuit = 0.5f;

    protected override void OnAppearStart()
    {
        base.OnAppearStart();
        Find<Label>("descT").Text = Arg<string>(0);
    }

    protected override void OnCLK(SceneObject target) => StartRoutine(QuitSteps());

    IEnumerator QuitSteps()
    {
        yield return Wait.RealSeconds(SecondsToQuit);
        Main.Instance?.QuitGame();
        HideSelf();
    }
}
