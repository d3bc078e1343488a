namespace Engine.Entities;

/// <summary>
/// Changes that take effect later, in the order of recording. A command for an entity that is gone by then is skipped. The
/// operations mean what they mean on <see cref="EntityManager"/>.
/// </summary>
public sealed partial class CommandBuffer(EntityManager entities)
{
    /// <summary>The entity exists from now on, so that other commands can name it; its components come at playback.</summary>
    public Entity Create() => entities.Create();

    /// <summary>A new entity with one component: an event or a request.</summary>
    public Entity Create<T>(in T component) where T : struct, IComponent
    {
        var entity = Create();
        Add(entity, component);
        return entity;
    }

    /// <summary>Reserves the root now and copies the template at playback.</summary>
    public Entity Instantiate(Entity template)
    {
        var root = Create();
        commands.Add(new(Operation.Instantiate, root, Template: template));
        return root;
    }

    public void Destroy(Entity entity) => commands.Add(new(Operation.Destroy, entity));

    /// <summary>Adds the component, or overwrites the one that is there.</summary>
    public void Add<T>(Entity entity, in T component = default) where T : struct, IComponent =>
        commands.Add(Carrying(component, Operation.Add, entity));

    /// <summary>Overwrites the component only if the entity still has it.</summary>
    public void Set<T>(Entity entity, in T component) where T : struct, IComponent =>
        commands.Add(Carrying(component, Operation.Set, entity));

    public void Remove<T>(Entity entity) where T : struct, IEntityData =>
        commands.Add(new(Operation.Remove, entity, entities.StoreOf<T>()));

    /// <summary>Never replaces a list that is there.</summary>
    public void EnsureList<T>(Entity entity) where T : struct, IListElement =>
        commands.Add(new(Operation.EnsureList, entity, entities.StoreOf<T>()));

    /// <summary>Ensures the list and adds to its end.</summary>
    public void Append<T>(Entity entity, in T element) where T : struct, IListElement =>
        commands.Add(Carrying(element, Operation.Add, entity));

    /// <summary>Anything else that must happen in its turn, such as <see cref="EntityManager.DestroyRange"/>.</summary>
    public void Call(Action<EntityManager> action) => commands.Add(new(Operation.Call, Entity.None, action));
}
