using System.Runtime.CompilerServices;

namespace Engine.Entities;

public struct QueryEnumerator(Query query)
{
    readonly EntityManager entities = query.Entities;
    readonly int version = query.Matcher.Version;
    WordCursor words = new(query.Matcher);
    ulong bits;

    public Entity Current { get; private set; }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool MoveNext()
    {
        if (bits == 0 && !NextWord()) return false;
        Current = entities.At(words.First + WordCursor.TakeLowest(ref bits));
        return true;
    }

    bool NextWord()
    {
        if (query.Matcher.Version != version)
            throw new InvalidOperationException("Entities changed under a running query; walk its Snapshot() instead.");
        if (!words.MoveNext()) return false;
        bits = words.Bits;
        return true;
    }
}

/// <summary>Entities that were destroyed since the snapshot was taken are passed over.</summary>
public ref struct QuerySnapshot
{
    readonly EntityManager entities;
    readonly List<Entity> taken;
    int position = -1;

    internal QuerySnapshot(Query query)
    {
        entities = query.Entities;
        taken = entities.Snapshots.Take();
        query.CopyTo(taken);
    }

    public readonly Entity Current => taken[position];

    public readonly QuerySnapshot GetEnumerator() => this;

    public bool MoveNext()
    {
        while (++position < taken.Count)
            if (entities.Exists(taken[position])) return true;
        return false;
    }

    public readonly void Dispose() => entities.Snapshots.Return(taken);
}

/// <summary>Matching entities with consecutive indexes, inside one page.</summary>
public readonly record struct Run(int First, int Count);

public struct RunEnumerator
{
    readonly Matcher matcher;
    WordCursor words;
    ulong bits;

    internal RunEnumerator(Matcher matcher)
    {
        this.matcher = matcher;
        words = new(matcher);
    }

    public Run Current { get; private set; }

    public readonly RunEnumerator GetEnumerator() => this;

    public bool MoveNext()
    {
        if (bits == 0)
        {
            if (!words.MoveNext()) return false;
            if (matcher.SurelyMatchesAllOf(words.Page))
            {
                Current = new(words.First, Bitmap.PageSize);
                words.SkipRestOfPage();
                return true;
            }
            bits = words.Bits;
        }

        int start = BitOperations.TrailingZeroCount(bits), count = BitOperations.TrailingZeroCount(~(bits >> start));
        bits &= bits + (1UL << start); // the carry runs through the stretch and clears it
        Current = new(words.First + start, count);
        return true;
    }
}
