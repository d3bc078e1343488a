using System.Reflection;

namespace Engine.Entities;

/// <summary>Turns the attributes of a world's systems into the one order in which each group runs its members.</summary>
sealed class SystemOrder
{
    readonly ILookup<Type?, Type> members;
    readonly ILookup<Type, Type> predecessors;

    public SystemOrder(ICollection<Type> systems)
    {
        members = systems.ToLookup(GroupOf);
        predecessors = (
            from system in systems
            from order in system.GetCustomAttributes<OrderAttribute>()
            where systems.Contains(order.Other)
            from pair in order.ComesFirst ? Siblings(system, order.Other) : Siblings(order.Other, system)
            select pair).ToLookup(pair => pair.Later, pair => pair.Earlier);
    }

    /// <summary>Null for a phase.</summary>
    public static Type? GroupOf(Type system) =>
        system.IsSubclassOf(typeof(Phase)) ? null : system.GetCustomAttribute<InAttribute>()?.Group ?? typeof(SimulationGroup);

    /// <summary>Of the members whose predecessors have run, the first by place and then by full name comes next.</summary>
    public IEnumerable<Type> MembersOf(Type group)
    {
        var waiting = members[group].OrderBy(PlaceOf).ThenBy(type => type.FullName, StringComparer.Ordinal).ToList();
        var done = new HashSet<Type>();
        while (waiting.Count > 0)
        {
            var next = waiting.Find(type => predecessors[type].All(done.Contains));
            if (next is null || PlaceOf(next) != PlaceOf(waiting[0])) throw Impossible(group, waiting[0], done);
            waiting.Remove(next);
            done.Add(next);
            yield return next;
        }
    }

    static Place PlaceOf(Type system) => system.GetCustomAttribute<InAttribute>()?.Place ?? Place.Middle;

    static IEnumerable<(Type Earlier, Type Later)> Siblings(Type earlier, Type later) =>
        from a in Lineage(earlier)
        from b in Lineage(later)
        where a != b && GroupOf(a) == GroupOf(b)
        select (a, b);

    /// <summary>The system and its groups, without the phase.</summary>
    static IEnumerable<Type> Lineage(Type system)
    {
        for (; GroupOf(system) is { } group; system = group) yield return system;
    }

    StartException Impossible(Type group, Type stuck, HashSet<Type> done)
    {
        List<Type> chain = [stuck];
        while (predecessors[chain[^1]].FirstOrDefault(type => !done.Contains(type)) is { } earlier)
        {
            int start = chain.IndexOf(earlier);
            if (start >= 0)
                return new($"The systems of {group.Name} wait for each other in a cycle: {Tell([.. chain[start..], earlier])}.");
            chain.Add(earlier);
        }
        return new($"In {group.Name} a system waits for one of a later place: {Tell(chain)}.");

        static string Tell(List<Type> chain) => string.Join(" after ", chain.Select(type => type.Name));
    }
}
