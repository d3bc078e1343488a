using System.Reflection;
using System.Text;
using Engine.Resources;

namespace Engine.Entities;

/// <summary>Entities and the systems that rule them. There may be several worlds; they share nothing but spare memory.</summary>
public sealed class World : IDisposable
{
    static readonly Type[] Builtin =
    [
        typeof(InitializationGroup), typeof(FixedStepGroup), typeof(SimulationGroup), typeof(PresentationGroup),
        typeof(NextFrameCommands), typeof(EndOfInitializationCommands), typeof(EndOfSimulationCommands),
    ];

    /// <summary>One system in so many records commands: for the next frame, and for any other point.</summary>
    const int SystemsPerBuffer = 4, SystemsPerRareBuffer = 32;

    readonly Dictionary<Type, EntitySystem> systems = [];
    readonly Phase[] phases;

    /// <summary>The groups that the systems belong to are added automatically.</summary>
    public World(params IEnumerable<Type> systemTypes)
    {
        foreach (var type in Builtin.Concat(systemTypes)) Include(type);

        var order = new SystemOrder(systems.Keys);
        foreach (var group in systems.Values.OfType<SystemGroup>())
            group.Members = [.. order.MembersOf(group.GetType()).Select(type => systems[type])];

        phases = [.. Builtin.Select(type => systems[type]).OfType<Phase>()];
        foreach (var (system, _) in InOrder()) system.OnCreate();
    }

    /// <summary>The world that the application runs; null before the start and after the end.</summary>
    public static World? Default { get; internal set; }

    public EntityManager Entities { get; } = new();
    public WorldTime Time { get; internal set; }
    public bool IsCreated { get; private set; } = true;

    public static IEnumerable<Type> SystemsOf(Assembly assembly) => TypeRegistry.AllOf<EntitySystem>(assembly);

    public T GetSystem<T>() where T : EntitySystem =>
        FindSystem<T>() ?? throw new InvalidOperationException($"This world has no {typeof(T).Name}.");

    public T? FindSystem<T>() where T : EntitySystem => (T?)systems.GetValueOrDefault(typeof(T));

    /// <summary>One whole frame, for a world that the application does not run.</summary>
    public void Update(float delta = Engine.Time.Clock.FixedStep)
    {
        Simulate(delta);
        Present();
    }

    /// <summary>
    /// Allocates up front what the first use of each component and of each system's commands would ask for in some frame.
    /// It costs some megabytes and a moment, so it is for a loading view.
    /// </summary>
    public void Reserve()
    {
        var assemblies = systems.Keys.Select(type => type.Assembly).Distinct();
        Entities.Reserve(assemblies.SelectMany(assembly => assembly.GetTypes()).Where(IsData));
        foreach (var point in systems.Values.OfType<PlaybackPoint>())
            point.Reserve(systems.Count / (point is NextFrameCommands ? SystemsPerBuffer : SystemsPerRareBuffer));

        static bool IsData(Type type) =>
            type is { IsValueType: true, ContainsGenericParameters: false } && type.IsAssignableTo(typeof(IEntityData));
    }

    /// <summary>The systems as they run, one per line, indented by group.</summary>
    public string DescribeOrder()
    {
        var text = new StringBuilder();
        foreach (var (system, depth) in InOrder()) text.Append(' ', 2 * depth).AppendLine(system.GetType().Name);
        return text.ToString();
    }

    public void Dispose()
    {
        if (!IsCreated) return;
        foreach (var phase in phases) phase.Stop();
        foreach (var (system, _) in InOrder().Reverse()) system.OnDestroy();
        IsCreated = false;
        if (Default == this) Default = null;
    }

    internal void Simulate(float delta)
    {
        Time = new(Time.Elapsed + delta, delta);
        GetSystem<InitializationGroup>().Update();
        if (GetSystem<SimulationGroup>().Enabled) GetSystem<FixedStepGroup>().Update();
        else GetSystem<FixedStepGroup>().Stop();
        GetSystem<SimulationGroup>().Update();
    }

    internal void Present() => GetSystem<PresentationGroup>().Update();

    void Include(Type? type)
    {
        if (type is null || systems.ContainsKey(type)) return;
        var system = TypeRegistry.Create<EntitySystem>(type);
        systems[type] = system;
        system.Join(this);
        Include(SystemOrder.GroupOf(type));
    }

    IEnumerable<(EntitySystem System, int Depth)> InOrder() => phases.SelectMany(phase => Walk(phase, 0));

    static IEnumerable<(EntitySystem, int)> Walk(EntitySystem system, int depth) =>
        [(system, depth), .. ((system as SystemGroup)?.Members ?? []).SelectMany(member => Walk(member, depth + 1))];
}
