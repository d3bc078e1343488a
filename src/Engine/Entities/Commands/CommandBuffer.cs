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
        Record(key, root, Get<InstantiateOperation>().Keep(template));
        return root;
    }

    public void Destroy(Entity entity, int key = 0) => Record(key, entity, (DestroyOperation.Instance, 0));

    /// <summary>Adds the component, or overwrites the one that is there.</summary>
    public void Add<T>(Entity entity, in T component = default, int key = 0) where T : struct, IComponent =>
        Record(key, entity, Get<AddOperation<T>>().Keep(component));

    /// <summary>Overwrites the component only if the entity still has it.</summary>
    public void Set<T>(Entity entity, in T component, int key = 0) where T : struct, IComponent =>
        Record(key, entity, Get<SetOperation<T>>().Keep(component));

    public void Remove<T>(Entity entity, int key = 0) where T : struct, IEntityData =>
        Record(key, entity, (RemoveOperation<T>.Instance, 0));

    /// <summary>Never replaces a list that is there.</summary>
    public void EnsureList<T>(Entity entity, int key = 0) where T : struct, IListElement =>
        Record(key, entity, Get<ListOperation<T>>().Keep([], replace: false));

    /// <summary>Replaces the whole list.</summary>
    public void SetList<T>(Entity entity, ReadOnlySpan<T> elements, int key = 0) where T : struct, IListElement =>
        Record(key, entity, Get<ListOperation<T>>().Keep(elements, replace: true));

    /// <summary>Ensures the list and adds to its end.</summary>
    public void Append<T>(Entity entity, in T element, int key = 0) where T : struct, IListElement =>
        Record(key, entity, Get<ListOperation<T>>().Keep(new ReadOnlySpan<T>(in element), replace: false));

    /// <summary>Anything else that must happen in its turn, such as <see cref="EntityManager.DestroyRange"/>.</summary>
    public void Call(Action<EntityManager> action, int key = 0) => Record(key, Entity.None, Get<CallOperation>().Keep(action));
}
