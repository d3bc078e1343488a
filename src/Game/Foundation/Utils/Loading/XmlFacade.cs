namespace Vesk.Utils;

/// <summary>Reads a table that only a few panels or services need, and answers their questions about it.</summary>
public abstract class XmlInfoProvider
{
    /// <summary>Reads the table.</summary>
    public abstract void Init();

    /// <summary>Drops the table.</summary>
    public abstract void Dispose();

    /// <summary>Drops what is only cached.</summary>
    public virtual void GC() { }
}

/// <summary>Hands out the providers; each reads its table when it is first asked for.</summary>
public sealed class XmlFacade
{
    readonly Dictionary<Type, XmlInfoProvider> providers = [];

    [Cache]
    public static XmlFacade Instance { get; } = new();

    public T Get<T>() where T : XmlInfoProvider, new()
    {
        if (providers.TryGetValue(typeof(T), out var known)) return (T)known;
        var provider = new T();
        provider.Init();
        providers[typeof(T)] = provider;
        return provider;
    }

    /// <summary>For a panel that closes: the next <see cref="Get"/> reads the table anew.</summary>
    public void Remove<T>() where T : XmlInfoProvider
    {
        if (providers.Remove(typeof(T), out var provider)) provider.Dispose();
    }

    public void GC()
    {
        foreach (var provider in providers.Values) provider.GC();
    }

    public void Dispose()
    {
        foreach (var provider in providers.Values) provider.Dispose();
        providers.Clear();
    }
}
