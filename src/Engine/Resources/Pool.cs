namespace Engine.Resources;

/// <summary>Things that are used again and again, last in, first out. Giving one back never allocates.</summary>
public sealed class Pool<T>(Func<T> make)
{
    readonly Stack<T> idle = [];
    int made;

    public IEnumerable<T> Idle => idle;

    public T Take() => idle.TryPop(out var thing) ? thing : Make();

    public void Return(T thing) => idle.Push(thing);

    /// <summary>Makes enough ahead for this many to be in use at once.</summary>
    public void Reserve(int count)
    {
        while (made < count) idle.Push(Make());
    }

    /// <summary>Makes enough ahead for this many more to be taken.</summary>
    public void ReserveMore(int count) => Reserve(made - idle.Count + count);

    /// <summary>Gives up the idle ones beyond this many.</summary>
    public void Trim(int kept, Action<T> discard)
    {
        for (; idle.Count > kept; made--) discard(idle.Pop());
    }

    T Make()
    {
        made++;
        idle.EnsureCapacity(made);
        return make();
    }
}
