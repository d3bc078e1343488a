using Engine.Scene;

namespace Thornveil;

/// <summary>
/// Keeps idle scene objects by name, for the views of units and tiles and for bars. A taken one belongs to its taker.
/// </summary>
public sealed class PoolCtrl : ControllerBase
{
    public const int CMDID_POOL_GET = 1, CMDID_POOL_PUSH = 2, CMDID_POOL_REMOVE = 3, CMDID_POOL_ADD = 4, CMDID_POOL_CLEAR = 5;

    public delegate SceneObject? CreateEvent(object?[] args);

    sealed class Pool
    {
        public readonly Queue<SceneObject> Idle = [];

        /// <summary>This many are kept, however long they wait.</summary>
        public int Reserved;

        /// <summary>The fewest that have waited at any time since the last sweep: that many were not needed.</summary>
        public int Unneeded;
    }

    readonly Dictionary<string, Pool> poolDic = [];

    public static PoolCtrl Instance => Facade.Instance.GetOrCreateController<PoolCtrl>();

    public int IdleCount => poolDic.Values.Sum(pool => pool.Idle.Count);

    /// <summary>The one that has waited longest, inactive; null when none waits.</summary>
    public SceneObject? Take(string name)
    {
        if (!poolDic.TryGetValue(name, out var pool)) return null;
        while (pool.Idle.TryDequeue(out var idle))
        {
            pool.Unneeded = Math.Min(pool.Unneeded, pool.Idle.Count);
            if (idle.Alive()) return idle;
        }
        return null;
    }

    public bool Push(string name, SceneObject? used)
    {
        if (!used.Alive()) return false;
        used.Active = false;
        used.SetParent(null);
        PoolOf(name).Idle.Enqueue(used);
        return true;
    }

    /// <summary>Makes objects ahead until there are this many, counting those that are taken. No sweep takes them.</summary>
    public void Reserve(string name, int count, int taken, Func<SceneObject?> make)
    {
        var pool = PoolOf(name);
        pool.Reserved = count;
        pool.Idle.EnsureCapacity(count);
        while (pool.Idle.Count + taken < count && make() is { } made) Push(name, made);
    }

    /// <summary>Destroys what is not reserved and has not been needed since the last sweep.</summary>
    public void Sweep()
    {
        foreach (var pool in poolDic.Values)
        {
            int kept = Math.Max(pool.Reserved, pool.Idle.Count - pool.Unneeded);
            while (pool.Idle.Count > kept) pool.Idle.Dequeue().Destroy();
            pool.Unneeded = pool.Idle.Count;
        }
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
        (CMDID_POOL_ADD, [string name]) => poolDic.TryAdd(name, new()),
        (CMDID_POOL_CLEAR, [string name]) => Clear(name),
        _ => null,
    };

    public override void Dispose()
    {
        foreach (string name in poolDic.Keys) Clear(name);
        base.Dispose();
    }

    protected override void OnCreate() => cache = true;

    Pool PoolOf(string name) => poolDic.GetValueOrDefault(name) ?? (poolDic[name] = new());
}
