using Engine.Scene;

namespace Vesk.Framework;

/// <summary>
/// The base of controllers, proxies, managers and views: shortcuts to the facade, which do nothing once it is gone,
/// and a <see cref="Dispose"/> that runs on destruction at the latest.
/// </summary>
public abstract class BaseMono : Behaviour
{
    protected bool disposed { get; private set; }

    protected static Facade facade => Facade.Instance;
    protected static bool HasFacade => Facade.HasInstance;

    protected static ViewCore? Views => LiveFacade?.ViewCore;

    static Facade? LiveFacade => HasFacade ? facade : null;

    public virtual void Dispose() => disposed = true;

    protected override void OnDestroy()
    {
        if (!disposed) Dispose();
    }

    protected static void PostNotification(string name, params object?[] args) => LiveFacade?.PostNotification(name, args);

    /// <inheritdoc cref="NotificationCore.AddObs"/>
    protected static void AddObserver(
        string name, Delegates.D_ParamsObj func, bool coverBefore = true, bool once = false, object? followData = null) =>
        LiveFacade?.AddObserver(name, func, coverBefore, once, followData);

    protected static void RemoveObserver(string name, Delegates.D_ParamsObj func) => LiveFacade?.RemoveObserver(name, func);

    protected static object? SendCommand(string controllerName, int cmdId, params object?[] cmdArgs) =>
        LiveFacade?.SendCommand(controllerName, cmdId, cmdArgs);

    protected static T GetProxy<T>() where T : ProxyBase => facade.GetProxy<T>();

    protected static void ShowView(string viewName, params object?[]? args) => Views?.ShowView(viewName, args);

    protected static void HideView(string viewName) => Views?.HideView(viewName);

    protected static void GoBackScene() => Views?.GoBackScene();

    /// <summary>Null unless it is shown.</summary>
    protected static T? GetView<T>(string? viewName = null) where T : ViewBase => Views?.GetActiveView<T>(viewName);
}

/// <summary>A service that is made when it is first asked for, by the name of its class.</summary>
public abstract class ServiceBase : BaseMono
{
    /// <summary>Set it in the creation hook to stay; otherwise every request makes a new one.</summary>
    protected internal bool cache;
}

/// <summary>Long-lived actions that senders reach by class name and command number. Controllers outlive a game reset.</summary>
public abstract class ControllerBase : ServiceBase
{
    /// <summary>An unknown number does nothing and returns null.</summary>
    public virtual object? ExecuteCommand(int cmdId, object?[] cmdArgs) => null;
}

/// <summary>Long-lived data. A game reset replaces every proxy, so ask for one each time instead of keeping it.</summary>
public abstract class ProxyBase : ServiceBase;

/// <summary>A service that is registered with the facade under a name of its own.</summary>
public abstract class ManagerBase : BaseMono
{
    /// <summary>Called by the collection pass: drop what is only cached.</summary>
    public virtual void OnGC() { }
}
