using System.Collections;

namespace Vesk.Utils;

/// <summary>
/// A list whose array lies open, for loops that want neither checks nor an enumerator.
/// The game does not use it: take <see cref="List{T}"/>, with <c>CollectionsMarshal.AsSpan</c> for a hot loop.
/// </summary>
public sealed class BetterList<T> : IEnumerable<T>
{
    const int FirstCapacity = 32;

    public T[] buffer = [];
    public int size;

    /// <summary>Not checked against <see cref="size"/>.</summary>
    public ref T this[int index] => ref buffer[index];

    public void Add(T item) => Insert(size, item);

    /// <summary>An index outside the list appends.</summary>
    public void Insert(int index, T item)
    {
        if (size == buffer.Length) Array.Resize(ref buffer, Math.Max(FirstCapacity, 2 * size));
        if ((uint)index > size) index = size;
        Array.Copy(buffer, index, buffer, index + 1, size - index);
        buffer[index] = item;
        size++;
    }

    public int IndexOf(T item) => Array.IndexOf(buffer, item, 0, size);

    public bool Contains(T item) => IndexOf(item) >= 0;

    public bool Remove(T item) => RemoveAt(IndexOf(item));

    /// <summary>False for an index outside the list.</summary>
    public bool RemoveAt(int index)
    {
        if ((uint)index >= size) return false;
        size--;
        Array.Copy(buffer, index + 1, buffer, index, size - index);
        buffer[size] = default!;
        return true;
    }

    public T? Pop()
    {
        var last = size > 0 ? buffer[size - 1] : default;
        RemoveAt(size - 1);
        return last;
    }

    /// <summary>The array and its contents stay.</summary>
    public void Clear() => size = 0;

    public void Release()
    {
        buffer = [];
        size = 0;
    }

    public void Trim() => Array.Resize(ref buffer, size);

    /// <summary>The list's own array, trimmed; null when the list is empty.</summary>
    public T[]? ToArray()
    {
        Trim();
        return size == 0 ? null : buffer;
    }

    /// <summary>Equal elements keep their order.</summary>
    public void Sort(Comparison<T> comparer) => this.Order(Comparer<T>.Create(comparer)).ToArray().CopyTo(buffer, 0);

    public IEnumerator<T> GetEnumerator()
    {
        for (int i = 0; i < size; i++) yield return buffer[i];
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
