using Engine.Resources;

namespace Engine.Entities;

// Stores, pages and lists are made at their first use, unless they were reserved before.
public sealed partial class EntityManager
{
    /// <summary>A page of every store.</summary>
    const int ReservedEntities = Bitmap.PageSize;

    /// <summary>Tags on the range are spread over many pages.</summary>
    const int ReservedBitmapPages = 1024;

    const int DeepestSnapshots = 4;

    internal Pool<List<Entity>> Snapshots { get; } = new(() => []);

    internal void Reserve(IEnumerable<Type> dataTypes)
    {
        foreach (var type in dataTypes) StoreOf(ComponentType.Of(type)).Reserve();
        Bitmap.ReservePages(ReservedBitmapPages);
        freeIndexes.Reach(page: 0);
        signatures.Reach(ReservedEntities - 1, stores.Length - 1);
        if (versions.Length < ReservedEntities) Array.Resize(ref versions, ReservedEntities);
        Snapshots.Reserve(DeepestSnapshots);
        foreach (var snapshot in Snapshots.Idle) snapshot.EnsureCapacity(ReservedEntities);
    }
}
