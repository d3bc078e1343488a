using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;

namespace Engine.Entities;

// What entities have. An entity that is gone has nothing: asking about it is harmless, giving it something is a fault.
public sealed partial class EntityManager
{
    Store?[] stores = [];

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool Has<T>(Entity entity) where T : struct, IEntityData =>
        Existing<T>() is { } store && store.Present.Contains(entity.Index) && Exists(entity);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public ref T Get<T>(Entity entity) where T : struct, IComponent
    {
        Require(entity);
        return ref Store<T>()[entity];
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool TryGet<T>(Entity entity, out T component) where T : struct, IComponent
    {
        bool has = Has<T>(entity);
        component = has ? Store<T>().At(entity.Index) : default;
        return has;
    }

    public T GetOrDefault<T>(Entity entity) where T : struct, IComponent => TryGet(entity, out T component) ? component : default;

    /// <summary>Adds the component, or overwrites the one that is there.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Add<T>(Entity entity, in T component = default) where T : struct, IComponent
    {
        Sign(entity, ComponentType<T>.Id);
        Store<T>().Put(entity.Index, component);
    }

    /// <summary>Takes a component or a list off; false when there was none.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool Remove<T>(Entity entity) where T : struct, IEntityData =>
        Exists(entity) && Existing<T>() is { } store && store.Remove(entity.Index);

    /// <summary>Adds or removes a tag.</summary>
    public void Mark<T>(Entity entity, bool present) where T : struct, IComponent
    {
        if (present) Add<T>(entity);
        else Remove<T>(entity);
    }

    public EntityList<T> GetList<T>(Entity entity) where T : struct, IListElement =>
        TryGetList<T>(entity, out var list) ? list
            : throw new InvalidOperationException($"{entity} has no {typeof(T).Name} list.");

    public bool TryGetList<T>(Entity entity, [NotNullWhen(true)] out EntityList<T>? list) where T : struct, IListElement
    {
        list = Has<T>(entity) ? Unsafe.As<ListStore<T>>(Existing<T>()!).At(entity.Index) : null;
        return list is not null;
    }

    /// <summary>The entity's list; an empty one is added only when there is none.</summary>
    public EntityList<T> EnsureList<T>(Entity entity) where T : struct, IListElement
    {
        Sign(entity, ComponentType<T>.Id);
        return Unsafe.As<ListStore<T>>(StoreOf(ComponentType<T>.Value)).Ensure(entity.Index);
    }

    /// <summary>All values of one component, for hot loops. It stays valid as long as the world.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public Store<T> Store<T>() where T : struct, IComponent =>
        Unsafe.As<Store<T>>(Existing<T>() ?? StoreOf(ComponentType<T>.Value));

    /// <summary>A query for use outside systems. Make it once and keep it.</summary>
    public Query Query() => new Query().BindTo(this);

    internal Store StoreOf(ComponentType type)
    {
        if (type.Id >= stores.Length) Array.Resize(ref stores, (type.Id | 63) + 1);
        return stores[type.Id] ??= type.CreateStore();
    }

    internal TypedStore<T> StoreOf<T>() where T : struct, IEntityData =>
        Unsafe.As<TypedStore<T>>(Existing<T>() ?? StoreOf(ComponentType<T>.Value));

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    Store? Existing<T>() where T : struct, IEntityData =>
        (uint)ComponentType<T>.Id < (uint)stores.Length ? stores[ComponentType<T>.Id] : null;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal void Sign(Entity entity, int typeId)
    {
        Require(entity);
        if (entity.Index < FirstOfRange) signatures.Set(entity.Index, typeId);
    }
}
