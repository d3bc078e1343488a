namespace Engine.Graphics;

/// <summary>The parts of a camera's picture; a drawable may take part in several.</summary>
[Flags]
public enum DrawStage
{
    /// <summary>Behind everything, in colours of its own: sky and landscape.</summary>
    Backdrop = 1,
    /// <summary>What light falls on.</summary>
    Matter = 2,
    /// <summary>What shines by itself, over all matter: flames, spells, numbers.</summary>
    Glow = 4,
    /// <summary>Not seen itself: drawn into the light that falls on matter.</summary>
    Light = 8,
    /// <summary>Not seen itself either: where it is drawn, matter keeps a little light in the dark.</summary>
    OwnLight = 16,
}

/// <summary>Greater depth is drawn first; at one depth, the smaller order.</summary>
public readonly record struct SortKey(float Depth, int Order = 0) : IComparable<SortKey>
{
    public int CompareTo(SortKey other) => Depth != other.Depth ? other.Depth.CompareTo(Depth) : Order.CompareTo(other.Order);
}

/// <summary>Something that cameras draw while it is in the <see cref="DrawList"/>.</summary>
public interface IDrawable
{
    /// <summary>0 to 31; cameras and passes choose by it.</summary>
    int Layer { get; }

    DrawStage Stages { get; }

    SortKey SortKey { get; }

    /// <summary>All that name the same group are sorted as one, by its key, and among themselves by their own.</summary>
    IDrawGroup? Group => null;

    /// <summary>Gets the batch in world units, with the material of the pass.</summary>
    void Draw(Batch batch);
}

public interface IDrawGroup
{
    SortKey SortKey { get; }
}
