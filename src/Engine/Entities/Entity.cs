namespace Engine.Entities;

/// <summary>A handle. The all-zero value is "none" and never alive; a handle of a destroyed entity stays dead for good.</summary>
public readonly record struct Entity(int Index, int Version)
{
    public static Entity None => default;

    public bool IsNone => Index == 0;

    public override string ToString() => IsNone ? "Entity(none)" : $"Entity({Index}:{Version})";
}

/// <summary>Entities with consecutive indexes that are made and destroyed as one, such as the cells of a grid.</summary>
public readonly record struct EntityRange(int First, int Count, int Version)
{
    public Entity this[int offset] =>
        (uint)offset < (uint)Count ? new(First + offset, Version) : throw new ArgumentOutOfRangeException(nameof(offset));

    public bool Contains(Entity entity) => entity.Version == Version && (uint)(entity.Index - First) < (uint)Count;

    public int OffsetOf(Entity entity) => entity.Index - First;

    public EntityRange Slice(int offset, int count) =>
        offset >= 0 && count >= 0 && count <= Count - offset
            ? new(First + offset, count, Version)
            : throw new ArgumentOutOfRangeException(nameof(count));
}
