using System.Runtime.CompilerServices;

namespace Engine.Entities;

/// <summary>Which entities have one kind of data.</summary>
public abstract class Store
{
    internal readonly Bitmap Present = new();

    internal int TypeId { get; set; }

    /// <summary>How many entities have it, hidden ones included.</summary>
    public int Count => Present.Count;

    internal abstract bool Remove(int index);

    internal abstract void RemoveFromPage(int firstPage);

    internal abstract void Copy(int from, int to, CopiedEntities map);

    /// <summary>Gives the entity the value that waits in the slot.</summary>
    internal abstract void Deliver(int slot, int index);

    internal abstract void Free(int slot);

    /// <summary>Allocates whatever memory its first entities and commands would need.</summary>
    internal abstract void Reserve();
}

/// <summary>What the stores of components and of lists have in common: commands leave their values with them.</summary>
public abstract class TypedStore<T> : Store where T : struct, IEntityData
{
    const int UsualWaiting = 256;

    internal readonly Slots<T> Waiting = new();

    internal sealed override void Free(int slot) => Waiting.Free(slot);

    internal override void Reserve()
    {
        Present.Reach(page: 0);
        Waiting.Reserve(UsualWaiting);
    }
}

/// <summary>
/// The values of one component, addressed by entity index; nothing ever moves. It does not check versions, so use it
/// with entities that are known to live, such as those a query hands out.
/// </summary>
public sealed class Store<T> : TypedStore<T> where T : struct, IEntityData
{
    /// <summary>A page is an array of its own or a stretch of the column.</summary>
    readonly record struct Page(T[]? Values, int Offset);

    /// <summary>Enough for every frame's coming and going. What a burst all over the world needed beyond it is let go.</summary>
    const int MaxSparePages = 32;

    static readonly Stack<T[]> sparePages = new(MaxSparePages);
    static T anyTag;

    Page[] pages = [];
    T[]? column;

    public ref T this[Entity entity]
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get
        {
            if (!Present.Contains(entity.Index)) ThrowAbsent(entity);
            return ref At(entity.Index);
        }
    }

    /// <summary>The values of a run that a query for this component has handed out.</summary>
    public Span<T> this[Run run]
    {
        get
        {
            var page = pages[run.First >> Bitmap.PageShift];
            return page.Values.AsSpan(page.Offset + (run.First & Bitmap.InPage), run.Count);
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool Has(Entity entity) => Present.Contains(entity.Index);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal ref T At(int index)
    {
        if (ComponentType<T>.IsTag) return ref anyTag;
        ref var page = ref pages[index >> Bitmap.PageShift];
        return ref page.Values![page.Offset + (index & Bitmap.InPage)];
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal void Put(int index, in T value)
    {
        bool isNew = Present.Add(index);
        if (ComponentType<T>.IsTag) return;
        if (isNew) Open(index >> Bitmap.PageShift);
        At(index) = value;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal override bool Remove(int index)
    {
        if (!Present.Remove(index)) return false;
        if (ComponentType<T>.IsTag) return true;
        At(index) = default;
        if (Present.CountIn(index >> Bitmap.PageShift) == 0) Close(index >> Bitmap.PageShift);
        return true;
    }

    internal override void RemoveFromPage(int firstPage)
    {
        Present.RemoveFromPage(firstPage);
        for (int page = firstPage; page < pages.Length; page++)
        {
            if (pages[page].Values is { } values && values != column)
            {
                Array.Clear(values);
                sparePages.Push(values);
            }
            pages[page] = default;
        }
        column = null;
    }

    internal override void Copy(int from, int to, CopiedEntities map)
    {
        var value = At(from);
        map.Apply(ref value);
        Put(to, value);
    }

    internal override void Deliver(int slot, int index) => Put(index, Waiting[slot]);

    internal override void Reserve()
    {
        base.Reserve();
        if (ComponentType<T>.IsTag || column is not null) return;
        Reach(page: 0);
        if (pages[0].Values is null && sparePages.Count == 0) sparePages.Push(new T[Bitmap.PageSize]);
    }

    /// <summary>Gathers the pages of the range, which begins on a page, into one array and keeps them there.</summary>
    internal T[] Column(EntityRange range)
    {
        if (column is not null) return column;
        column = new T[range.Count];
        for (int offset = 0; offset < range.Count; offset += Bitmap.PageSize)
        {
            int number = range.First + offset >> Bitmap.PageShift;
            Reach(number);
            Present.Reach(number);
            int length = Math.Min(Bitmap.PageSize, range.Count - offset);
            pages[number].Values?.AsSpan(0, length).CopyTo(column.AsSpan(offset));
            pages[number] = new(column, offset);
        }
        return column;
    }

    void Open(int page)
    {
        Reach(page);
        if (pages[page].Values is null) pages[page] = new(sparePages.TryPop(out var spare) ? spare : new T[Bitmap.PageSize], 0);
    }

    void Close(int page)
    {
        if (pages[page].Values == column) return;
        if (sparePages.Count < MaxSparePages) sparePages.Push(pages[page].Values!);
        pages[page] = default;
    }

    void Reach(int page)
    {
        if (page >= pages.Length) Array.Resize(ref pages, (page | 63) + 1);
    }

    static void ThrowAbsent(Entity entity) => throw new InvalidOperationException($"{entity} has no {typeof(T).Name}.");
}
