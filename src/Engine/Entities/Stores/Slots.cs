namespace Engine.Entities;

/// <summary>Values that wait, unboxed, for the commands that carry them to be played. All buffers share them.</summary>
sealed class Slots<T>
{
    T[] values = [];
    int[] free = [];
    int freeCount;

    public ref T this[int slot] => ref values[slot];

    public int Keep(in T value)
    {
        if (freeCount == 0) Reserve(Math.Max(4, 2 * values.Length));
        int slot = free[--freeCount];
        values[slot] = value;
        return slot;
    }

    public void Free(int slot)
    {
        values[slot] = default!;
        free[freeCount++] = slot;
    }

    public void Reserve(int count)
    {
        int before = values.Length;
        if (count <= before) return;
        Array.Resize(ref values, count);
        Array.Resize(ref free, count);
        for (int slot = count - 1; slot >= before; slot--) free[freeCount++] = slot;
    }
}
