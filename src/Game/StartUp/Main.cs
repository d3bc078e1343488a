using System.Collections;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Interface;
using Engine.Resources;
using Engine.Scene;
using Engine.Storage;
using Engine.Time;

namespace Thornveil;

/// <summary>The start-up object. It starts the game, stays for the whole run, and leads back to the title or out.</summary>
public sealed partial class Main : Behaviour
{
    /// <summary>
    /// Time for sounds and views to let go of the managers. Real time, because a world is often left while paused.
    /// </summary>
    const float SettlingSeconds = 0.2f;

    /// <summary>Half the height of the view at zoom 1, in cells.</summary>
    public const float CameraSize = 8.5f;

    /// <summary>All views are laid out for this height and for any width from 4 : 3 on.</summary>
    const float CanvasHeight = 750, WidestAspect = 9999;

    Vector2 screenSize = Screen.Size;
    Routine? resetting;

    /// <summary>Null before the start and after the end.</summary>
    public static Main? Instance { get; private set; }

    /// <summary>The size of the grid after the start and after every reset.</summary>
    public WorldSize StartWorldSize { get; init; } = WorldSize.Standard;

    public float RealDeltaTime => Clock.UnscaledDelta;

    /// <summary>
    /// Builds the game in the started <see cref="App"/>. When this returns, the managers stand and the title shows.
    /// </summary>
    /// <exception cref="ContentException">A table is malformed.</exception>
    public static Main Launch(WorldSize? worldSize = null)
    {
        var game = typeof(Main).Assembly;
        TypeRegistry.Register(game);
        ResourcePaths.Register();
        App.CreateDefaultWorld([.. World.SystemsOf(typeof(World).Assembly), .. World.SystemsOf(game)]);
        App.Quitting += ShutDown;
        App.PauseChanged += KeepPreferences;

        var host = new SceneObject(nameof(Main)) { Persistent = true };
        host.Add<LogMono>();
        var camera = new SceneObject(Camera.MainName) { Persistent = true }.Add(new Camera { OrthographicSize = CameraSize });
        camera.Object.Add<PostEffectManager>();
        Instance = host.Add(new Main { StartWorldSize = worldSize ?? WorldSize.Standard });
        App.Closing += Instance.SaveBeforeClosing;
        Facade.Instance.Init(CreateCanvas(), ResourcePaths.ViewRegistry);
        MainManager.StopSimulation();
        ShowTitle();
        if (Developer.IsOn) Facade.Instance.ViewCore.ShowView(nameof(RenderFeatureCtrl));
        return Instance;
    }

    /// <summary>Leaves the world: back to the main menu, with fresh managers and proxies.</summary>
    public void ResetGame()
    {
        // A second reset would end after the first, and take away the world that was entered in between.
        if (resetting is not { IsDone: false }) resetting = StartRoutine(ResetSteps());
    }

    /// <summary>A running save is finished first; if it fails, the player decides whether to go without it.</summary>
    public void QuitGame()
    {
        if (World.Default!.GetSystem<ThornveilWorldSystem.ThornveilSaveSystem>().FinishNow()) StartRoutine(QuitSteps());
        else OfferToQuitUnsaved();
    }

    protected override void OnUpdate()
    {
        if (screenSize == Screen.Size) return;
        screenSize = Screen.Size;
        MainManager.Instance?.RenderManager?.RefreshCameraFrustumAndRenderSize();
    }

    IEnumerator ResetSteps()
    {
        Ambience.Silence();
        Facade.Instance.ViewCore.DestroyPassingViews();
        Facade.Instance.DisposePart();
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

    public static Canvas CreateCanvas()
    {
        var root = ResFacade.Instantiate("UI/Canvas")!;
        root.Persistent = true;
        ScreenAdapt.Instance.Init(dynamicAdapt: true, CanvasHeight, fixedIsHeight: true, Screen.NarrowestAspect, WidestAspect);
        ScreenAdapt.Instance.ApplyRectTransform(root.Rect());
        return root.Get<Canvas>()!;
    }

    /// <summary>A paused program may be ended without another word.</summary>
    static void KeepPreferences(bool isPaused)
    {
        if (isPaused) Preferences.Flush();
    }

    static void ShutDown()
    {
        Instance = null;
        MainManager.Instance?.Dispose();
        XmlFacade.Instance.Dispose();
    }
}
