using Engine.Graphics;
using Engine.Hosting;
using Engine.Interface;
using Engine.Resources;
using Engine.Scene;
using Engine.Storage;
using Thornveil.Network;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>Puts the layers together. This is the one place that knows them all.</summary>
public static class Startup
{
    /// <summary>Half the height of the view at zoom 1, in cells.</summary>
    public const float CameraSize = 8.5f;

    /// <summary>All views are laid out for this height and for any width from 4 : 3 on.</summary>
    const float CanvasHeight = 750, WidestAspect = 9999;

    /// <summary>
    /// Builds the game in the started <see cref="App"/>. When this returns, the managers are up and the title shows.
    /// </summary>
    /// <exception cref="ContentException">A table is malformed.</exception>
    public static Main Launch(WorldSize? worldSize = null)
    {
        var game = typeof(Main).Assembly;
        TypeRegistry.Register(game);
        RegisterContent();
        App.CreateDefaultWorld([.. World.SystemsOf(typeof(World).Assembly), .. World.SystemsOf(game)]);
        App.Quitting += ShutDown;
        App.PauseChanged += KeepPreferences;

        var host = new SceneObject(nameof(Main)) { Persistent = true };
        host.Add<LogMono>();
        var camera = new SceneObject(Camera.MainName) { Persistent = true }.Add(new Camera { OrthographicSize = CameraSize });
        camera.Object.Add<PostEffectManager>();
        var main = host.Add(new Main { StartWorldSize = worldSize ?? WorldSize.Standard });
        Main.Instance = main;
        App.Closing += main.SaveBeforeClosing;
        ConnectDoors();
        Facade.Instance.GameManagers = new GameManagers();
        Facade.Instance.Init(CreateCanvas(), ResourcePaths.ViewRegistry);
        MainManager.StopSimulation();
        StartProgression();
        Main.ShowTitle();
        if (Developer.IsOn) Facade.Instance.ViewCore.ShowView(nameof(RenderFeatureCtrl));
        return main;
    }

    /// <summary>Once for each run, before anything is loaded.</summary>
    public static void RegisterContent()
    {
        ResourcePaths.Redirect();
        CellPreview.ProvideTemplates();
        ItemTemplates.Register();
        TileViewTemplates.Register();
        UnitFigureTemplates.Register();
        UnitSpriteTemplates.Register();
    }

    public static Canvas CreateCanvas()
    {
        var root = ResFacade.Instantiate("UI/Canvas")!;
        root.Persistent = true;
        ScreenAdapt.Instance.Init(dynamicAdapt: true, CanvasHeight, fixedIsHeight: true, Screen.NarrowestAspect, WidestAspect);
        ScreenAdapt.Instance.ApplyRectTransform(root.Box());
        return root.Get<Canvas>()!;
    }

    static void ConnectDoors()
    {
        Requests.StartPlaying = () => Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.INIT_WORLD_COMPLETE);
        Requests.ChangeWorld = () => Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.CHANGE_WORLD);
        Requests.SaveSoon = () => World.Default!.GetSystem<GameAutomaticSaveSystem>().SaveSoon();
        Requests.IsLit = TileLightSpawnBlockUtil.IsSpawnAreaBlockedByTileLight;
        Requests.ReadSign = TileSignInteractionService.Open;
        Requests.ShowSpeech = UIChatBubbleManager.Show;
        Ambience.Resumed += AmbienceView.Resume;
        Ambience.Silenced += AmbienceView.Silence;
        RoomReconnectCountdownOverlay.FollowTheSession();
    }

    static void StartProgression()
    {
        AccountFiles.Read();
        Facade.Instance.AddObserver(ArchiveTransfer.NOTI_ARCHIVE_REPLACED, _ => AccountFiles.Read());
        ChannelAchievementReporter.Initialize(AchievementService.Instance);
        MonoSingleRoot.Ensure().Add<ToastPresenter>();
    }

    /// <summary>A paused program may be ended without another word.</summary>
    static void KeepPreferences(bool isPaused)
    {
        if (isPaused) Preferences.Flush();
    }

    static void ShutDown()
    {
        NetGameBootstrap.NotifyWorldLeft();

        // Views give back what they hold while there is still a world to take it.
        if (Facade.HasInstance) Facade.Instance.ViewCore.DestroyPassingViews();
        Main.Instance = null;
        MainManager.Instance?.Dispose();
        XmlFacade.Instance.Dispose();
    }

    sealed class GameManagers : IGameManagers
    {
        public void Build() => MainManager.Init();

        public void LoadSettings()
        {
            var settings = Facade.Instance.GetProxy<SettingProxy>();
            settings.Applied += GraphicsSettings.Apply;
            settings.InitSetting();
        }

        public void TearDown() => MainManager.Instance?.Dispose();
    }
}
