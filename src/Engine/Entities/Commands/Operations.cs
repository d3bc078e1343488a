using System.Runtime.InteropServices;

namespace Engine.Entities;

/// <summary>One kind of recorded command.</summary>
abstract class Operation
{
    public virtual bool IsEmpty => true;

    /// <param name="argument">Which of the kept values belongs to this command.</param>
    public abstract void Apply(EntityManager entities, Entity target, int argument);

    public virtual void Clear() { }
}

/// <summary>A kind of command that carries a value; they are kept unboxed, one list a kind.</summary>
abstract class Operation<T> : Operation
{
    readonly List<T> values = [];

    public override bool IsEmpty => values.Count == 0;

    public (Operation, int) Keep(in T value)
    {
        values.Add(value);
        return (this, values.Count - 1);
    }

    public override void Clear() => values.Clear();

    protected ref T Value(int argument) => ref CollectionsMarshal.AsSpan(values)[argument];
}

sealed class AddOperation<T> : Operation<T> where T : struct, IComponent
{
    public override void Apply(EntityManager entities, Entity target, int argument) => entities.Add(target, Value(argument));
}

sealed class SetOperation<T> : Operation<T> where T : struct, IComponent
{
    public override void Apply(EntityManager entities, Entity target, int argument)
    {
        if (entities.Has<T>(target)) entities.Get<T>(target) = Value(argument);
    }
}

sealed class RemoveOperation<T> : Operation where T : struct, IEntityData
{
    public static readonly RemoveOperation<T> Instance = new();

    public override void Apply(EntityManager entities, Entity target, int argument) => entities.Remove<T>(target);
}

sealed class ListOperation<T> : Operation<(int Start, int Count, bool Replace)> where T : struct, IListElement
{
    readonly List<T> elements = [];

    public (Operation, int) Keep(ReadOnlySpan<T> added, bool replace)
    {
        elements.AddRange(added);
        return Keep((elements.Count - added.Length, added.Length, replace));
    }

    public override void Apply(EntityManager entities, Entity target, int argument)
    {
        var (start, count, replace) = Value(argument);
        var list = entities.EnsureList<T>(target);
        if (replace) list.Clear();
        list.AddRange(CollectionsMarshal.AsSpan(elements).Slice(start, count));
    }

    public override void Clear()
    {
        base.Clear();
        elements.Clear();
    }
}

sealed class DestroyOperation : Operation
{
    public static readonly DestroyOperation Instance = new();

    public override void Apply(EntityManager entities, Entity target, int argument) => entities.Destroy(target);
}

sealed class InstantiateOperation : Operation<Entity>
{
    public override void Apply(EntityManager entities, Entity target, int argument)
    {
        if (entities.Exists(Value(argument))) entities.CopyInto(target, Value(argument));
        else entities.Destroy(target);
    }
}

sealed class CallOperation : Operation<Action<EntityManager>>
{
    public override void Apply(EntityManager entities, Entity target, int argument) => Value(argument)(entities);
}
