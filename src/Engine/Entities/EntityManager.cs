using System.Runtime.CompilerServices;

namespace Engine.Entities;

/// <summary>
/// The entities of one world. Changes act at once and belong to the main thread; other threads may read, and write
/// values that are already there. This file: being born, copied and destroyed.
/// </summary>
public sealed partial class EntityManager
{
    /// <summary>Single entities lie below this index and the range begins at it.</summary>
    const int FirstOfRange = 1 << 20;

    readonly Bitmap freeIndexes = new();
    readonly Signatures signatures = new();
    readonly CopiedEntities copies = new();

    /// <summary>By index; odd while the entity lives.</summary>
    int[] versions = new int[1024];
    int nextIndex = 1;

    /// <summary>How many entities live, the range included.</summary>
    public int Count => nextIndex - 1 - freeIndexes.Count + Range.Count;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool Exists(Entity entity) => (uint)entity.Index < (uint)versions.Length
        ? versions[entity.Index] == entity.Version && !entity.IsNone
        : Range.Contains(entity);

    /// <summary>Indexes are reused lowest first, so that the order of entities is the same on every machine.</summary>
    public Entity Create()
    {
        int index = freeIndexes.Count > 0 ? freeIndexes.Lowest() : NewIndex();
        freeIndexes.Remove(index);
        return new(index, ++versions[index]);
    }

    /// <summary>A new entity with one component: an event or a request.</summary>
    public Entity Create<T>(in T component) where T : struct, IComponent
    {
        var entity = Create();
        Add(entity, component);
        return entity;
    }

    /// <summary>For whoever looks for a leak: each entity outside the range, as the names of its components.</summary>
    public IEnumerable<string> Describe() => Enumerable.Range(1, nextIndex - 1).Where(index => !freeIndexes.Contains(index))
        .Select(index => string.Join('+', stores.Where(store => store?.Present.Contains(index) == true)
            .Select(store => store!.GetType().GenericTypeArguments[0].Name)));

    /// <summary>Destroys the entity and its linked group. One that is gone already is left in peace.</summary>
    public void Destroy(Entity entity)
    {
        if (!Exists(entity)) return;
        if (entity.Index >= FirstOfRange) throw new InvalidOperationException("A range is destroyed as a whole.");

        TryGetList<LinkedEntity>(entity, out var group);
        versions[entity.Index]++;
        if (group is not null)
            foreach (var member in group) Destroy(member.Value);

        for (int id = signatures.Next(entity.Index, 0); id >= 0; id = signatures.Next(entity.Index, id + 1))
            stores[id]!.Remove(entity.Index);
        signatures.Clear(entity.Index);
        freeIndexes.Add(entity.Index);
    }

    /// <summary>Copies an entity with its linked group. References between members lead to the copies afterwards.</summary>
    public Entity Instantiate(Entity template)
    {
        Require(template);
        var root = Create();
        CopyInto(root, template);
        return root;
    }

    internal void CopyInto(Entity root, Entity template)
    {
        copies.Pairs.Clear();
        copies.Pairs.Add((template, root));
        if (TryGetList<LinkedEntity>(template, out var group))
            foreach (var member in group)
                if (member.Value != template && Exists(member.Value)) copies.Pairs.Add((member.Value, Create()));

        foreach (var (original, copy) in copies.Pairs)
            for (int id = signatures.Next(original.Index, 0); id >= 0; id = signatures.Next(original.Index, id + 1))
            {
                if (id == ComponentType<Prototype>.Id || !stores[id]!.Present.Contains(original.Index)) continue;
                stores[id]!.Copy(original.Index, copy.Index, copies);
                signatures.Set(copy.Index, id);
            }
    }

    /// <summary>The living entity at an index that a query has found.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal Entity At(int index) => new(index, (uint)index < (uint)versions.Length ? versions[index] : Range.Version);

    int NewIndex()
    {
        if (nextIndex == FirstOfRange) throw new InvalidOperationException("A million entities are alive: something leaks them.");
        if (nextIndex == versions.Length) Array.Resize(ref versions, versions.Length * 2);
        return nextIndex++;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    void Require(Entity entity)
    {
        if (!Exists(entity)) ThrowGone(entity);

        static void ThrowGone(Entity entity) => throw new InvalidOperationException($"{entity} does not exist.");
    }
}
