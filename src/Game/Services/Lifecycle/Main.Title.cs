using System.Collections;
using Engine.Resources;

namespace Thornveil;

// The views outside a world.
public sealed partial class Main
{
    const string WorldPicture = "PanelMainTex", Backdrop = "ScenePortal", SignIn = "PanelLogin", MainMenu = "PanelGamePortal";

    /// <summary>Signs the player out, from anywhere.</summary>
    public void ResetLogin(bool autoLogin) => StartRoutine(ResetLoginSteps(autoLogin));

    static IEnumerator ResetLoginSteps(bool autoLogin)
    {
        yield return null;
        AppData.Reset();
        Show(Backdrop);
        Facade.Instance.ViewCore.HideView(MainMenu);
        Show(SignIn, autoLogin);
    }

    internal static void ShowTitle()
    {
        Show(WorldPicture);
        Show(Backdrop);
        Show(SignIn);
    }

    static void ShowMainMenu()
    {
        Show(Backdrop);
        Show(MainMenu);
    }

    /// <summary>The registry also lists views that have a skin and no class; the game starts without those.</summary>
    static void Show(string view, params object?[] args)
    {
        if (TypeRegistry.Find<ViewBase>(view) is not null) Facade.Instance.ViewCore.ShowView(view, args);
    }
}
