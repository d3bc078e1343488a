using Engine.Scene;

namespace Vesk.Framework;

/// <summary>Scene objects that wait, inactive, below an object of the pool's own until they are needed again.</summary>
public abstract class ScenePool(string poolName, SceneObject? parent) : IDisposable
{
    public string poolName { get; } = poolName;
    protected SceneObject root { get; } = new(poolName, parent);

    /// <summary>Destroys the pool with all that waits in it.</summary>
    public virtual void Dispose() => root.Destroy();

    protected void Store(Stack<SceneObject> stack, SceneObject target, bool keepWorld)
    {
        target.Active = false;
        target.SetParent(root, keepWorld);
        stack.Push(target);
    }

    /// <summary>Passes over objects that were destroyed while they waited.</summary>
    protected static SceneObject? Wake(Stack<SceneObject> stack)
    {
        while (stack.TryPop(out var found))
        {
            if (!found.Alive()) continue;
            found.Active = true;
            return found;
        }
        return null;
    }

    protected static void DestroyAll(Stack<SceneObject> stack)
    {
        while (stack.TryPop(out var waiting)) waiting.Destroy();
    }
}

/// <summary>The pools of one kind, by name, below one persistent object.</summary>
public abstract class ScenePoolFacade<TSelf, TPool>(string rootName) : MonoSingle<TSelf>
    where TSelf : ScenePoolFacade<TSelf, TPool>, new()
    where TPool : ScenePool
{
    protected SceneObject rootTrans { get; } = new(rootName) { Persistent = true };
    protected Dictionary<string, TPool> poolMap { get; } = [];

    public TPool? GetPool(string poolName) => poolMap.GetValueOrDefault(poolName);

    public void ReleasePool(string poolName)
    {
        if (poolMap.Remove(poolName, out var pool)) pool.Dispose();
    }

    protected override void OnDestroy() => rootTrans.DestroyNow();
}
