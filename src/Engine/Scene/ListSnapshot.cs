using System.Buffers;

namespace Engine.Scene;

/// <summary>A list as it is now, to be walked while it changes. The array comes from the pool and goes back there.</summary>
readonly ref struct ListSnapshot<T>
{
    readonly T[] array;

    public ListSnapshot(List<T> list)
    {
        array = ArrayPool<T>.Shared.Rent(list.Count);
        list.CopyTo(array);
        Span = array.AsSpan(0, list.Count);
    }

    public ReadOnlySpan<T> Span { get; }

    public void Dispose() => ArrayPool<T>.Shared.Return(array, clearArray: true);
}
