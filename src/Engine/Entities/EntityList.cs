using System.Runtime.InteropServices;

namespace Engine.Entities;

/// <summary>An entity's list, whose elements can be changed in place. It is pooled: do not keep it beyond the update.</summary>
public sealed class EntityList<T> : List<T> where T : struct
{
    public Span<T> Span => CollectionsMarshal.AsSpan(this);

    public new ref T this[int index] => ref Span[index];

    public new Span<T>.Enumerator GetEnumerator() => Span.GetEnumerator();

    public void Replace(ReadOnlySpan<T> elements)
    {
        Clear();
        this.AddRange(elements);
    }
}
