using Engine.Interface;
using Engine.Resources;
using Engine.Scene;

namespace Vesk.Framework;

/// <summary>The hub through which views, controllers, proxies and systems reach each other. This file: its life.</summary>
public sealed partial class Facade
{
    public const string NOTI_FACADE_DISPOSE = "noti_facade_dispose";

    [ResetWithGame(nameof(DisposeInstance))] static Facade? instance;

    readonly SceneObject facadeRoot = new("FacadeRoot") { Persistent = true };
    readonly NotificationCore notificationCore = new();
    ProxyCore? proxyCore = new();
    readonly ControllerCore controllerCore = new();

    Facade()
    {
        TypeRegistry.Register(typeof(Facade).Assembly);
        ViewCore = new(this);
    }

    /// <summary>Made on first use, and anew after <see cref="DisposeInstance"/>.</summary>
    public static Facade Instance => instance ??= new();

    public static bool HasInstance => instance is { Destroyed: false };

    public ViewCore ViewCore { get; }

    public bool Destroyed { get; private set; }

    /// <summary>The game's managers, which come and go with the proxies.</summary>
    public IGameManagers? GameManagers { get; set; }

    /// <summary>Reads the view registry, builds the game's managers and tables and loads the settings.</summary>
    public void Init(Canvas canvas, string viewsPath)
    {
        InitGC();
        ViewCore.Init(canvas, viewsPath);
        GameManagers?.Build();
        GameManagers?.LoadSettings();
    }

    /// <summary>The first half of a game reset: managers and proxies go; views, controllers and observers stay.</summary>
    public void DisposePart()
    {
        GameManagers?.TearDown();
        DisposeProxies();
    }

    /// <summary>The second half. The managers come first, so none of them may ask for a proxy while it starts.</summary>
    public void InitPart()
    {
        GameManagers?.Build();
        proxyCore ??= new();
        GameManagers?.LoadSettings();
    }

    public static void DisposeInstance()
    {
        if (HasInstance) instance!.Dispose();
        instance = null;
    }

    void Dispose()
    {
        GameManagers?.TearDown();
        FinalizeGC();
        PostNotification(NOTI_FACADE_DISPOSE);
        notificationCore.Dispose();
        DisposeProxies();
        controllerCore.Dispose();
        ViewCore.Dispose();
        Destroyed = true;
        managers.Clear();
        facadeRoot.DestroyNow();
    }

    void DisposeProxies()
    {
        proxyCore?.Dispose();
        proxyCore = null;
    }
}
