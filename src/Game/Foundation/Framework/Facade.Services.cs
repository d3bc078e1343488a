using Engine.Scene;

namespace Vesk.Framework;

// What the rest of the game asks of the facade: notifications, commands, proxies and managers.
public sealed partial class Facade
{
    readonly OrderedDictionary<string, ManagerBase> managers = [];

    /// <summary>For tracing: a notification is about to be delivered, with its name and arguments.</summary>
    public event Action<string, object?[]>? Posting;

    /// <summary>For tracing: a command is about to run, with the controller's name and the command's number.</summary>
    public event Action<string, int>? Commanding;

    /// <summary>False during a game reset.</summary>
    public bool HasProxies => proxyCore is not null;

    ProxyCore Proxies => proxyCore ?? throw new InvalidOperationException("There are no proxies while the game is being reset.");

    public void PostNotification(string name, params object?[] args)
    {
        Posting?.Invoke(name, args);
        notificationCore.Post(name, args);
    }

    /// <inheritdoc cref="NotificationCore.AddObs"/>
    public void AddObserver(
        string name, Delegates.D_ParamsObj func, bool coverBefore = true, bool once = false, object? followData = null) =>
        notificationCore.AddObs(name, func, coverBefore, once, followData);

    public void RemoveObserver(string name, Delegates.D_ParamsObj func) => notificationCore.RemoveObs(name, func);

    /// <summary>Runs inside this call. The controller is made on its first command.</summary>
    public object? SendCommand(string controllerName, int cmdId, params object?[] cmdArgs)
    {
        Commanding?.Invoke(controllerName, cmdId);
        return controllerCore.GetOrCreate(controllerName)?.ExecuteCommand(cmdId, cmdArgs);
    }

    public ControllerBase? GetController(string name) => controllerCore.Find(name);
    public T? GetController<T>() where T : ControllerBase => GetController(NameOf.Type<T>()) as T;
    public T GetOrCreateController<T>() where T : ControllerBase => controllerCore.GetOrCreate<T>();
    public void RemoveController(string name) => controllerCore.Remove(name);

    public ProxyBase? GetProxy(string name) => Proxies.GetOrCreate(name);
    public T GetProxy<T>() where T : ProxyBase => Proxies.GetOrCreate<T>();
    public void RemoveProxy(string name) => Proxies.Remove(name);

    /// <summary>Null when the name belongs to a manager of another class.</summary>
    public T? AddManager<T>(string name) where T : ManagerBase, new() =>
        (GetManager(name) ?? (managers[name] = facadeRoot.Add<T>())) as T;

    public ManagerBase? GetManager(string name) => managers.GetValueOrDefault(name);
    public T? GetManager<T>(string name) where T : ManagerBase => GetManager(name) as T;
    public bool ContainManager(string name) => GetManager(name).Alive();

    public void RemoveManager(string name)
    {
        if (managers.Remove(name, out var manager)) manager.DestroyNow();
    }

    public SceneObject CreateChild(string name) => new(name, facadeRoot);
}
