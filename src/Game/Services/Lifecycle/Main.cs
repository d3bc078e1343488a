using System.Collections;
using Engine.Hosting;
using Engine.Scene;
using Engine.Time;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>The object that stays for the whole run, and leads back to the title or out.</summary>
public sealed partial class Main : Behaviour
{
    /// <summary>
    /// Time for sounds and views to let go of the managers. Real time, because a world is often left while paused.
    /// </summary>
    const float SettlingSeconds = 0.2f;

    Routine? resetting;

    /// <summary>Null before the start and after the end.</summary>
    [ResetWithGame]
    public static Main? Instance { get; internal set; }

    /// <summary>The size of the grid after the start and after every reset.</summary>
    public WorldSize StartWorldSize { get; init; } = WorldSize.Standard;

    public float RealDeltaTime => Clock.UnscaledDelta;

    /// <summary>Leaves the world: back to the main menu, with fresh managers and proxies.</summary>
    public void ResetGame()
    {
        // A second reset would end after the first, and take away the world that was entered in between.
        if (resetting is not { IsDone: false }) resetting = StartRoutine(ResetSteps());
    }

    /// <summary>A running save is finished first; if it fails, the player decides whether to go without it.</summary>
    public void QuitGame()
    {
        if (World.Default!.GetSystem<ThornveilSaveSystem>().FinishNow()) StartRoutine(QuitSteps());
        else OfferToQuitUnsaved();
    }

    IEnumerator ResetSteps()
    {
        Ambience.Silence();
        Facade.Instance.ViewCore.DestroyPassingViews();
        Facade.Instance.DisposePart();
        // Nothing is left of the world to look at.
        Views.ShowView(Backdrop);
        yield return Wait.RealSeconds(SettlingSeconds);
        Facade.Instance.InitPart();
        ShowMainMenu();
    }

    IEnumerator QuitSteps()
    {
        Ambience.Silence();
        foreach (var child in Object.Children) child.Destroy();
        yield return Wait.RealSeconds(SettlingSeconds);
        App.Quit();
    }
}
