using System.Reflection;

namespace Engine.Entities;

/// <summary>
/// A rule that runs every frame; if it has queries marked <see cref="GateAttribute"/>, only while one of those matches.
/// Its other queries are plain look-ups. It belongs to the simulation phase unless it names a group.
/// </summary>
public abstract class EntitySystem
{
    Query[] gates = [];
    CommandBuffer? commands;
    bool isUpdating;

    public World World { get; private set; } = null!;
    public EntityManager Entities { get; private set; } = null!;

    /// <summary>A system that is switched off gets its stop hook when its turn next comes.</summary>
    public bool Enabled { get; set; } = true;

    public bool IsRunning { get; private set; }

    /// <summary>The world's time, or that of the enclosing group if it has a rate.</summary>
    protected WorldTime Time => World.Time;

    /// <summary>Played at the start of the next frame. One buffer per update; outside the update a new one each time.</summary>
    protected CommandBuffer Commands =>
        isUpdating ? commands ??= CommandsAt<NextFrameCommands>() : CommandsAt<NextFrameCommands>();

    /// <summary>A new buffer for another playback point.</summary>
    protected CommandBuffer CommandsAt<TPoint>() where TPoint : PlaybackPoint =>
        World.GetSystem<TPoint>().CreateBufferFor(this);

    /// <summary>All systems of the world exist by now.</summary>
    protected internal virtual void OnCreate() { }

    /// <summary>Before the first update, and before the first after every gap.</summary>
    protected virtual void OnStartRunning() { }

    protected virtual void OnUpdate() { }

    /// <summary>Its gates have closed, or it was switched off: perhaps for a pause, after which all must go on.</summary>
    protected virtual void OnStopRunning() { }

    protected internal virtual void OnDestroy() { }

    internal void Join(World world)
    {
        World = world;
        Entities = world.Entities;
        foreach (var member in FieldsOf(GetType()))
        {
            if (member.GetValue(this) is not Query query) continue;
            query.BindTo(Entities);
            if (member.IsDefined(typeof(GateAttribute))) gates = [.. gates, query];
        }
    }

    internal void Update()
    {
        if (Enabled && HasWork()) Run();
        else if (IsRunning) Stop();
    }

    internal virtual void Stop()
    {
        if (!IsRunning) return;
        IsRunning = false;
        try { OnStopRunning(); }
        catch (Exception e) when (Log.Survives(e, this)) { }
    }

    void Run()
    {
        isUpdating = true;
        try
        {
            if (!IsRunning)
            {
                IsRunning = true;
                OnStartRunning();
            }
            OnUpdate();
        }
        catch (Exception e) when (Log.Survives(e, this)) { }
        finally
        {
            isUpdating = false;
            commands = null;
        }
    }

    bool HasWork()
    {
        foreach (var query in gates)
            if (!query.IsEmpty) return true;
        return gates.Length == 0;
    }

    static IEnumerable<FieldInfo> FieldsOf(Type type) => type == typeof(EntitySystem)
        ? []
        : type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
            .Concat(FieldsOf(type.BaseType!));
}
