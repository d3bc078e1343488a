namespace Vesk.Framework;

public interface ICSharpSingle
{
    bool GetDisposed();
    void Dispose();
}

/// <summary>A plain object of which there is one, made on first use and anew after its disposal.</summary>
public abstract class CSharpSingle<T> : ICSharpSingle where T : CSharpSingle<T>, new()
{
    [ResetWithGame(nameof(DisposeInstance))] static T? instance;

    bool disposed;

    protected CSharpSingle()
    {
        if (HasInstance) throw CSharpSingleMgr.SecondInstance<T>();
        instance = (T)this;
        CSharpSingleMgr.Add(this);
    }

    public static T Instance => HasInstance ? instance! : new T();

    public static bool HasInstance => instance is { disposed: false };

    public static void DisposeInstance()
    {
        if (HasInstance) instance!.Dispose();
    }

    public bool GetDisposed() => disposed;

    public virtual void Dispose() => disposed = true;
}

/// <summary>Disposes all plain singletons together, at the latest when the application stops.</summary>
[ResetWithGame(nameof(Dispose))]
public static class CSharpSingleMgr
{
    static readonly List<ICSharpSingle> instanceList = [];

    public static void Add(ICSharpSingle instance) => instanceList.Add(instance);

    public static void Dispose()
    {
        foreach (var instance in instanceList.ToArray())
            if (!instance.GetDisposed()) instance.Dispose();
        instanceList.Clear();
    }

    internal static InvalidOperationException SecondInstance<T>() =>
        new($"类{typeof(T).Name}为单例,请勿重复创建,获取方法:{typeof(T).Name}.Instance");
}
