namespace Engine.Entities;

/// <summary>
/// Changes that come true later: by sort key, then in the order of recording. A command for an entity that is gone by
/// then is skipped. The operations mean what they mean on <see cref="EntityManager"/>.
/// </summary>
public sealed partial class CommandBuffer(EntityManager entities)
{
    /// <summary>The entity exists from now on, so that other commands can name it; its components come at playback.</summary>
    public Entity Create() => isBatch
        ? throw new InvalidOperationException("Entities are created on the main thread, not while recording in parallel.")
        : entities.Create();

    /// <summary>A new entity with one component: an event or a request.</summary>
    public Entity Create<T>(in T component, int key = 0) where T : struct, IComponent
    {
        var entity = Create();
        Add(entity, component, key);
        return entity;
    }

    /// <summary>Reserves the root now and copies the template at playback.</summary>
    public Entity Instantiate(Entity template, int key = 0)
    {
        var root = Create();
        Record(key, new(Operation.Instantiate, root, Template: template));
        return root;
    }

    public void Destroy(Entity entity, int key = 0) => Record(key, new(Operation.Destroy, entity));

    /// <summary>Adds the component, or overwrites the one that is there.</summary>
    public void Add<T>(Entity entity, in T component = default, int key = 0) where T : struct, IComponent =>
        Record(key, Carrying(component, Operation.Add, entity));

    /// <summary>Overwrites the component only if the entity still has it.</summary>
    public void Set<T>(Entity entity, in T component, int key = 0) where T : struct, IComponent =>
        Record(key, Carrying(component, Operation.Set, entity));

    public void Remove<T>(Entity entity, int key = 0) where T : struct, IEntityData =>
        Record(key, new(Operation.Remove, entity, StoreOf<T>()));

    /// <summary>Never replaces a list that is there.</summary>
    public void EnsureList<T>(Entity entity, int key = 0) where T : struct, IListElement =>
        Record(key, new(Operation.EnsureList, entity, StoreOf<T>()));

    /// <summary>Replaces the whole list.</summary>
    public void SetList<T>(Entity entity, ReadOnlySpan<T> elements, int key = 0) where T : struct, IListElement
    {
        Record(key, new(Operation.EmptyList, entity, StoreOf<T>()));
        foreach (ref readonly var element in elements) Append(entity, element, key);
    }

    /// <summary>Ensures the list and adds to its end.</summary>
    public void Append<T>(Entity entity, in T element, int key = 0) where T : struct, IListElement =>
        Record(key, Carrying(element, Operation.Add, entity));

    /// <summary>Anything else that must happen in its turn, such as <see cref="EntityManager.DestroyRange"/>.</summary>
    public void Call(Action<EntityManager> action, int key = 0) => Record(key, new(Operation.Call, Entity.None, action));
}
