namespace Engine.Entities;

/// <summary>
/// The entities that have some components and lack others, always in ascending index. A system keeps its queries in
/// fields, <c>readonly Query burning = new Query().All&lt;Fire&gt;().None&lt;Wet&gt;();</c>, and its world binds them.
/// </summary>
public sealed partial class Query
{
    EntityManager? entities;
    Matcher? matcher;

    public bool IsEmpty => Matcher.IsEmpty;

    public int Count
    {
        get
        {
            int count = 0;
            for (var words = new WordCursor(Matcher); words.MoveNext();) count += BitOperations.PopCount(words.Bits);
            return count;
        }
    }

    internal Matcher Matcher => matcher ??= Compile();

    internal EntityManager Entities =>
        entities ?? throw new InvalidOperationException("This query is neither a system's field nor made by Entities.Query().");

    /// <summary>
    /// Walks the live set. Adding or removing a component that this query names throws while it runs: use a command
    /// buffer or <see cref="Snapshot"/> for that.
    /// </summary>
    public QueryEnumerator GetEnumerator() => new(this);

    /// <summary>For one <c>foreach</c> over the entities that match now, during which anything may change.</summary>
    public QuerySnapshot Snapshot() => new(this);

    /// <summary>Stretches of neighbouring matches, whose values <c>store[run]</c> hands out as spans.</summary>
    public RunEnumerator Runs() => new(Matcher);

    public bool Matches(Entity entity) => Entities.Exists(entity) && Matcher.Contains(entity.Index);

    public bool TryFirst(out Entity entity)
    {
        var walk = GetEnumerator();
        entity = walk.MoveNext() ? walk.Current : Entity.None;
        return !entity.IsNone;
    }

    /// <summary>True when there is exactly one.</summary>
    public bool TrySingle(out Entity entity)
    {
        entity = Entity.None;
        return Count == 1 && TryFirst(out entity);
    }

    /// <summary>Replaces what the list holds.</summary>
    public void CopyTo(List<Entity> list)
    {
        list.Clear();
        foreach (var entity in this) list.Add(entity);
    }

    public List<Entity> ToList()
    {
        var list = new List<Entity>();
        CopyTo(list);
        return list;
    }

    internal Query BindTo(EntityManager owner)
    {
        entities = owner;
        return this;
    }
}
