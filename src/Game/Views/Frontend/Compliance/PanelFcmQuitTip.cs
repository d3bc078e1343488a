using System.Collections;
using Engine.Interface;
using Engine.Scene;
using Thornveil.Platform;

namespace Thornveil;

/// <summary>Tells a minor that he may not play now. There is no way back into the game, but his world is saved.</summary>
public sealed class PanelFcmQuitTip : ViewBase<FcmQuitTipArgs>
{
    const float SecondsToQuit = 0.5f;

    protected override void OnAppearStart()
    {
        GameplayPause.PauseForSoloMenu();
        Find<Label>("descT").Text = Args.Text;
    }

    protected override void OnCLK(SceneObject target) => StartRoutine(QuitSteps());

    static IEnumerator QuitSteps()
    {
        yield return Wait.RealSeconds(SecondsToQuit);
        Main.Instance?.SaveAndQuit();
    }
}
