namespace Vesk.Framework;

/// <summary>
/// Plain objects for reuse. It has no limit and does not notice an object that is pushed twice.
/// The game does not use it: keep a list or a struct in the system that needs it.
/// </summary>
public sealed class TypePool<T>(Action<T>? onGet = null, Action<T>? onRelease = null) where T : class, new()
{
    readonly Stack<T> stack = [];

    /// <summary>How many this pool has made.</summary>
    public int countAll { get; private set; }

    public int countInactive => stack.Count;
    public int countActive => countAll - countInactive;

    public T Get()
    {
        if (!stack.TryPop(out var element))
        {
            element = new T();
            countAll++;
        }
        onGet?.Invoke(element);
        return element;
    }

    public void Push(T element)
    {
        onRelease?.Invoke(element);
        stack.Push(element);
    }

    public void Release()
    {
        if (TypePoolFacade.HasInstance) TypePoolFacade.Instance.ReleasePool<T>();
        else Dispose();
    }

    /// <summary>Drops the callbacks; the waiting objects stay.</summary>
    public void Dispose() => onGet = onRelease = null;
}

/// <summary>One <see cref="TypePool{T}"/> for each class.</summary>
public sealed class TypePoolFacade : CSharpSingle<TypePoolFacade>
{
    readonly Dictionary<Type, object> poolMap = [];

    public TypePool<T>? GetPool<T>() where T : class, new() => (TypePool<T>?)poolMap.GetValueOrDefault(typeof(T));

    /// <summary>Or the one that exists.</summary>
    public TypePool<T> CreatePool<T>() where T : class, new() =>
        GetPool<T>() ?? (TypePool<T>)(poolMap[typeof(T)] = new TypePool<T>());

    public T? Get<T>(bool createPoolWhileNull = true) where T : class, new() =>
        (createPoolWhileNull ? CreatePool<T>() : GetPool<T>())?.Get();

    /// <summary>Without a pool of its class the object is dropped.</summary>
    public void Push<T>(T element) where T : class, new() => GetPool<T>()?.Push(element);

    public void ReleasePool<T>() where T : class, new()
    {
        GetPool<T>()?.Dispose();
        poolMap.Remove(typeof(T));
    }
}
