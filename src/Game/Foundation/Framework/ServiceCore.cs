using Engine.Resources;
using Engine.Scene;

namespace Vesk.Framework;

/// <summary>The services of one kind, all on one persistent object and known by the bare names of their classes.</summary>
public abstract class ServiceCore<TKind>(string rootName) where TKind : ServiceBase
{
    readonly SceneObject root = new(rootName) { Persistent = true };
    readonly Dictionary<string, TKind> services = [];

    /// <summary>Never makes one.</summary>
    public TKind? Find(string name) => services.GetValueOrDefault(name);

    public T GetOrCreate<T>() where T : TKind => (T)(Find(NameOf.Type<T>()) ?? Create(typeof(T)));

    /// <summary>Null, and logged, for a name that is no class of this kind.</summary>
    public TKind? GetOrCreate(string name)
    {
        if (Find(name) is { } known) return known;
        if (TypeRegistry.Find<TKind>(name) is { } type) return Create(type);
        Log.Error($"[{GetType().Name}] There is no {typeof(TKind).Name} named \"{name}\".");
        return null;
    }

    public void Remove(string name)
    {
        if (services.Remove(name, out var service)) service.DestroyNow();
    }

    public void Dispose()
    {
        root.DestroyNow();
        services.Clear();
    }

    TKind Create(Type type)
    {
        var service = (TKind)root.Add(type);
        if (service.cache) services[type.Name] = service;
        return service;
    }
}

public sealed class ControllerCore() : ServiceCore<ControllerBase>("ControllerRoot");

public sealed class ProxyCore() : ServiceCore<ProxyBase>("ProxyRoot");
