using System.Reflection;
using Engine.Resources;

namespace Engine.Entities;

/// <summary>A kind of entity data, numbered in the order of first use.</summary>
sealed class ComponentType(Func<Store> createStore)
{
    static int count;

    public int Id { get; } = Interlocked.Increment(ref count) - 1;

    public static ComponentType Of(Type data) =>
        (ComponentType)typeof(ComponentType<>).MakeGenericType(data).GetField(nameof(ComponentType<>.Value))!.GetValue(null)!;

    public Store CreateStore()
    {
        var store = createStore();
        store.TypeId = Id;
        return store;
    }
}

static class ComponentType<T> where T : struct, IEntityData
{
    public static readonly ComponentType Value = new(() => default(T) is IListElement ? NewListStore() : new Store<T>());

    public static readonly int Id = Value.Id;

    public static readonly bool IsTag =
        typeof(T).GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic).Length == 0;

    [NotPrecompiled]
    static Store NewListStore() => new ListStore<T>();
}
