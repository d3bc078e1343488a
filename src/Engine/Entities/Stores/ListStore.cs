using System.Reflection;
using Engine.Resources;

namespace Engine.Entities;

/// <summary>For commands, which do not know the element type.</summary>
interface IListStore
{
    void Ensure(int index);
}

/// <summary>The lists of one element type. A list that is taken off an entity serves the next one.</summary>
sealed class ListStore<T> : TypedStore<T>, IListStore where T : struct, IEntityData
{
    const int ReservedLists = 64;

    static readonly int FirstCapacity = typeof(T).GetCustomAttribute<ListCapacityAttribute>()?.Elements ?? 4;

    readonly Dictionary<int, EntityList<T>> lists = [];
    readonly Pool<EntityList<T>> spare = new(() => new() { Capacity = FirstCapacity });

    public EntityList<T> At(int index) => lists[index];

    public EntityList<T> Ensure(int index) => Present.Add(index) ? lists[index] = spare.Take() : lists[index];

    void IListStore.Ensure(int index) => Ensure(index);

    internal override void Deliver(int slot, int index) => Ensure(index).Add(Waiting[slot]);

    internal override void Reserve()
    {
        base.Reserve();
        spare.ReserveMore(ReservedLists);
        lists.EnsureCapacity(lists.Count + ReservedLists);
    }

    internal override bool Remove(int index)
    {
        if (!Present.Remove(index)) return false;
        lists.Remove(index, out var list);
        list!.Clear();
        spare.Return(list);
        return true;
    }

    internal override void RemoveFromPage(int firstPage)
    {
        foreach (int index in lists.Keys)
            if (index >> Bitmap.PageShift >= firstPage) Remove(index);
    }

    internal override void Copy(int from, int to, CopiedEntities map)
    {
        var copy = Ensure(to);
        copy.Replace(At(from).Span);
        foreach (ref var element in copy) map.Apply(ref element);
    }
}
