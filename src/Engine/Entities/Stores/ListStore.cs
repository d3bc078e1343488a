using System.Reflection;

namespace Engine.Entities;

/// <summary>The lists of one element type. A list that is taken off an entity serves the next one.</summary>
sealed class ListStore<T> : Store where T : struct, IEntityData
{
    static readonly int FirstCapacity = typeof(T).GetCustomAttribute<ListCapacityAttribute>()?.Elements ?? 4;

    readonly Dictionary<int, EntityList<T>> lists = [];
    readonly Stack<EntityList<T>> spare = new();

    public EntityList<T> At(int index) => lists[index];

    public EntityList<T> Ensure(int index) =>
        Present.Add(index) ? lists[index] = spare.TryPop(out var list) ? list : new() { Capacity = FirstCapacity } : lists[index];

    internal override bool Remove(int index)
    {
        if (!Present.Remove(index)) return false;
        lists.Remove(index, out var list);
        list!.Clear();
        spare.Push(list);
        return true;
    }

    internal override void RemoveFromPage(int firstPage)
    {
        foreach (int index in lists.Keys)
            if (index >> Bitmap.PageShift >= firstPage) Remove(index);
    }

    internal override void Copy(int from, int to, EntityMap map)
    {
        var copy = Ensure(to);
        copy.Replace(At(from).Span);
        foreach (ref var element in copy) map.Apply(ref element);
    }
}
