using Engine.Scene;

namespace Thornveil;

/// <summary>
/// Keeps idle scene objects by name, for the views of units and tiles and for bars. A taken one belongs to its taker.
/// </summary>
public sealed class PoolCtrl : ControllerBase
{
    public const int CMDID_POOL_GET = 1, CMDID_POOL_PUSH = 2, CMDID_POOL_REMOVE = 3, CMDID_POOL_ADD = 4, CMDID_POOL_CLEAR = 5;

    public delegate SceneObject? CreateEvent(object?[] args);

    readonly Dictionary<string, Queue<SceneObject>> poolDic = [];

    public static PoolCtrl Instance => Facade.Instance.GetOrCreateController<PoolCtrl>();

    public int IdleCount => poolDic.Values.Sum(pool => pool.Count);

    /// <summary>The one that has waited longest, inactive; null when none waits.</summary>
    public SceneObject? Take(string name)
    {
        if (!poolDic.TryGetValue(name, out var pool)) return null;
        while (pool.TryDequeue(out var idle))
            if (idle.Alive()) return idle;
        return null;
    }

    public bool Push(string name, SceneObject? used)
    {
        if (!used.Alive()) return false;
        used.Active = false;
        used.SetParent(null);
        PoolOf(name).Enqueue(used);
        return true;
    }

    /// <summary>Makes objects ahead until there are so many, counting those that are taken.</summary>
    public void Reserve(string name, int count, int taken, Func<SceneObject?> make)
    {
        var pool = PoolOf(name);
        pool.EnsureCapacity(count);
        while (pool.Count + taken < count && make() is { } made) Push(name, made);
    }

    public bool Clear(string name)
    {
        while (Take(name) is { } idle) idle.Destroy();
        return poolDic.ContainsKey(name);
    }

    public override object? ExecuteCommand(int cmdId, object?[] cmdArgs) => (cmdId, cmdArgs) switch
    {
        (CMDID_POOL_GET, [string name, CreateEvent create, .. var rest]) =>
            Take(name) ?? create(rest is [object?[] args] ? args : []),
        (CMDID_POOL_GET, [string name, ..]) => Take(name),
        (CMDID_POOL_PUSH, [string name, var used]) => Push(name, used as SceneObject),
        (CMDID_POOL_REMOVE, [string name]) => Clear(name) && poolDic.Remove(name),
        (CMDID_POOL_ADD, [string name]) => poolDic.TryAdd(name, []),
        (CMDID_POOL_CLEAR, [string name]) => Clear(name),
        _ => null,
    };

    public override void Dispose()
    {
        foreach (string name in poolDic.Keys) Clear(name);
        base.Dispose();
    }

    protected override void OnCreate() => cache = true;

    Queue<SceneObject> PoolOf(string name) => poolDic.GetValueOrDefault(name) ?? (poolDic[name] = []);
}
