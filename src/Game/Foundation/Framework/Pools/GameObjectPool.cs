using Engine.Scene;

namespace Vesk.Framework;

/// <summary>
/// Objects that the caller has made, by a key of the caller's choosing.
/// The game does not use it: idle views of units and tiles wait in <c>PoolCtrl</c>.
/// </summary>
/// <param name="maxSize">With more keys than this, keys that have an object waiting take no further one. 0 for no limit.</param>
public sealed class GameObjectPool(string poolName, SceneObject? parent, int maxSize) : ScenePool(poolName, parent)
{
    /// <summary>A key is here only while objects wait under it.</summary>
    readonly Dictionary<string, Stack<SceneObject>> map = [];

    public bool ContainsKey(string key) => map.ContainsKey(key);

    public SceneObject? Get(string key)
    {
        if (!map.TryGetValue(key, out var stack)) return null;
        var found = Wake(stack);
        if (stack.Count == 0) Clear(key);
        return found;
    }

    public void Push(SceneObject target, string key)
    {
        if (!map.TryGetValue(key, out var stack))
            stack = map[key] = TypePoolFacade.Instance.CreatePool<Stack<SceneObject>>().Get();
        if (stack.Count > 0 && maxSize > 0 && map.Count > maxSize) target.Destroy();
        else Store(stack, target, keepWorld: true);
    }

    public void Clear(string key)
    {
        if (!map.Remove(key, out var stack)) return;
        DestroyAll(stack);
        TypePoolFacade.Instance.Push(stack);
    }

    public void Clear() => map.Keys.ToList().ForEach(Clear);

    public void Release()
    {
        if (GameObjectPoolFacade.HasInstance) GameObjectPoolFacade.Instance.ReleasePool(poolName);
        else Dispose();
    }
}

/// <summary>Wherever a pool's name is asked for, none means the default pool.</summary>
public sealed class GameObjectPoolFacade() : ScenePoolFacade<GameObjectPoolFacade, GameObjectPool>("GameObjectPoolRoot")
{
    public const string defaultPoolName = "DefaultPool";
    const int DefaultMaxSize = 10;

    public GameObjectPool CreatePool(string poolName, int maxSize)
    {
        if (GetPool(poolName) is not { } existing) return poolMap[poolName] = new(poolName, rootTrans, maxSize);
        Log.Warning($"创建GameObjectsPool时，GameObjectsPool已存在，poolName={poolName}");
        return existing;
    }

    public SceneObject? Get(string? poolName, string key) => PoolOrDefault(poolName)?.Get(key);

    public void Push(SceneObject? target, string? poolName, string key)
    {
        if (!target.Alive()) Logger.LogError($"GameObjectPoolFacade.Push target is null,poolName = {poolName} key = {key}");
        else if (PoolOrDefault(poolName) is { } pool) pool.Push(target, key);
        else target.Destroy();
    }

    public void Clear(string? poolName, string key) => PoolOrDefault(poolName)?.Clear(key);

    public void Clear(string? poolName) => PoolOrDefault(poolName)?.Clear();

    protected override void OnCreate() => CreatePool(defaultPoolName, DefaultMaxSize);

    GameObjectPool? PoolOrDefault(string? poolName) => GetPool(string.IsNullOrEmpty(poolName) ? defaultPoolName : poolName);
}
