using System.Collections;

namespace Thornveil;

// The views outside a world.
public sealed partial class Main
{
    const string WorldPicture = ViewName.PanelMainTex, Backdrop = ViewName.ScenePortal;
    const string SignIn = ViewName.PanelLogin, MainMenu = ViewName.PanelGamePortal;

    static ViewCore Views => Facade.Instance.ViewCore;

    /// <summary>Signs the player out, from anywhere at the title.</summary>
    public void ResetLogin() => StartRoutine(ResetLoginSteps());

    static IEnumerator ResetLoginSteps()
    {
        yield return null;
        AppData.Reset();
        Views.HideAllPanelViews(excludeViewNames: SignIn);
        ShowAtTheTitle(SignIn);
    }

    internal static void ShowTitle()
    {
        Views.ShowView(WorldPicture);
        ShowAtTheTitle(SignIn);
    }

    /// <summary>From the map editor, which can be started without signing in, and must not be a way round that.</summary>
    internal static void ReturnToTitle() => ShowAtTheTitle(AppData.channelUidChecked == "" ? SignIn : MainMenu);

    static void ShowMainMenu() => ShowAtTheTitle(MainMenu);

    static void ShowAtTheTitle(string panel)
    {
        if (Views.currentScene?.attri.name != Backdrop) Views.ShowView(Backdrop);
        Views.ShowView(panel);
    }
}
