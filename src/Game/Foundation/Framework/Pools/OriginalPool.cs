using Engine.Scene;

namespace Vesk.Framework;

/// <summary>
/// Copies of one object. Without one given, the pool's name is the address of its template.
/// For rows and hints of the interface; idle views of units and tiles wait in <c>PoolCtrl</c>.
/// </summary>
public sealed class OriginalPool : ScenePool
{
    readonly Stack<SceneObject> stack = [];
    SceneObject? original, originalParent;
    int capacity;

    /// <param name="capacity">The most copies that are kept.</param>
    public OriginalPool(string poolName, SceneObject? original, SceneObject? parent, int capacity, int initCount = 0)
        : base(poolName, parent)
    {
        this.capacity = capacity;
        SetOriginal(original);
        for (int made = 0; made < Math.Min(initCount, capacity) && Create() is { } copy; made++) Push(copy);
    }

    public int Count => stack.Count;

    public void SetCapacity(int value) => capacity = value;

    /// <summary>The pool keeps the object until it is disposed, then gives it back to its parent.</summary>
    public void SetOriginal(SceneObject? go)
    {
        original?.Destroy();
        original = go;
        originalParent = go?.Parent;
        go?.Active = false;
        go?.SetParent(root);
    }

    /// <summary>A new copy; null when there is no template to be had.</summary>
    public SceneObject? Create()
    {
        var copy = (original ?? ResFacade.LoadByAddress<SceneObject>(poolName))?.Instantiate(root);
        copy?.Active = true;
        return copy;
    }

    public SceneObject? Pop() => Wake(stack);

    /// <summary>A waiting copy, or else a new one.</summary>
    public SceneObject? Get(SceneObject? parent = null, bool toLocalDefault = true)
    {
        var copy = Pop() ?? Create();
        if (copy is null || parent is null) return copy;
        copy.SetParent(parent, keepWorld: true);
        if (toLocalDefault) copy.ToLocalDefault();
        return copy;
    }

    /// <summary>A full pool destroys the object.</summary>
    public void Push(SceneObject target)
    {
        if (stack.Count >= capacity) target.Destroy();
        else Store(stack, target, keepWorld: false);
    }

    public void Clear() => DestroyAll(stack);

    public void Release()
    {
        if (OriginalPoolFacade.HasInstance) OriginalPoolFacade.Instance.ReleasePool(poolName);
        else Dispose();
    }

    public override void Dispose()
    {
        Clear();
        if (original.Alive() && originalParent.Alive()) original.SetParent(originalParent);
        base.Dispose();
    }
}

public sealed class OriginalPoolFacade() : ScenePoolFacade<OriginalPoolFacade, OriginalPool>("OriginalPoolRoot")
{
    const int DefaultCapacity = 20;

    /// <summary>A pool of this name that exists already is returned as it is.</summary>
    public OriginalPool CreatePool(
        string poolName, SceneObject? original = null, int maxSize = DefaultCapacity, int initSize = 0) =>
        GetPool(poolName) ?? (poolMap[poolName] = new(poolName, original, rootTrans, maxSize, initSize));

    public void SetPoolCapacity(string poolName, int capacity) => CreatePool(poolName).SetCapacity(capacity);

    public SceneObject? Get(string poolName, SceneObject? parent = null, bool toLocalDefault = true) =>
        CreatePool(poolName).Get(parent, toLocalDefault);

    public void Push(string poolName, SceneObject go)
    {
        if (GetPool(poolName) is { } pool)
        {
            pool.Push(go);
            return;
        }
        go.Destroy();
        Log.Error($"Return时未找到对应的Pool,PoolName出错或者在DestroyPool之后调用Return，poolName={poolName}");
    }
}
