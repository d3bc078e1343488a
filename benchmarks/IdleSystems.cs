using Engine.Entities;

namespace Benchmarks;

/// <summary>As many systems as a whole game has, each with three queries that match nothing.</summary>
static class IdleSystems
{
    const int Traits = 20, EntitiesATrait = 50;

    struct Trait<T> : IComponent;

    sealed class Idle<A, B> : EntitySystem where A : struct, IComponent where B : struct, IComponent
    {
        [Gate] readonly Query first = new Query().All<A, B>();
        [Gate] readonly Query second = new Query().All<A, B, Position>();
        [Gate] readonly Query third = new Query().All<B>().Any<A, Prototype>().None<Position>();

        protected override void OnUpdate() =>
            throw new InvalidOperationException($"An idle system found {first.Count + second.Count + third.Count} entities.");
    }

    static readonly Type[] traits = [.. Nested(typeof(Trait<int>)).Take(Traits)];

    /// <summary>One for each ordered pair of different traits: 380.</summary>
    public static IEnumerable<Type> Types =>
        from a in traits from b in traits where a != b select typeof(Idle<,>).MakeGenericType(a, b);

    /// <summary>
    /// Gives 1,000 neighbouring entities one trait each, so that no query can tell from the upper bitmaps that it is
    /// empty, and returns an action that takes one trait after the other off an entity and puts it back.
    /// </summary>
    public static Action Stir(EntityManager entities)
    {
        var toggles = Array.ConvertAll(traits, trait => typeof(IdleSystems).GetMethod(nameof(Toggle))!
            .MakeGenericMethod(trait).CreateDelegate<Action<EntityManager, Entity>>());
        var owners = new Entity[Traits * EntitiesATrait];
        for (int i = 0; i < owners.Length; i++) toggles[i % Traits](entities, owners[i] = entities.Create());

        int next = 0;
        return () =>
        {
            next = (next + 1) % owners.Length;
            toggles[next % Traits](entities, owners[next]);
        };
    }

    public static void Toggle<T>(EntityManager entities, Entity entity) where T : struct, IComponent
    {
        entities.Remove<T>(entity);
        entities.Add<T>(entity);
    }

    static IEnumerable<Type> Nested(Type trait)
    {
        for (; ; trait = typeof(Trait<>).MakeGenericType(trait)) yield return trait;
    }
}
