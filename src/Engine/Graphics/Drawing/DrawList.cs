using System.Runtime.InteropServices;

namespace Engine.Graphics;

/// <summary>All that the cameras may draw, back to front. Of two with equal keys the later one is in front.</summary>
public static class DrawList
{
    public const int AllLayers = -1;

    const int InitialCapacity = 2048;

    /// <param name="Outer">The key of the group, or the drawable's own.</param>
    /// <param name="OuterArrival">When the group's first member came, or the drawable itself.</param>
    readonly record struct Entry(IDrawable Drawable, SortKey Outer, long OuterArrival, SortKey Inner, long Arrival)
        : IComparable<Entry>
    {
        public int CompareTo(Entry other) =>
            (Outer, OuterArrival, Inner, Arrival).CompareTo((other.Outer, other.OuterArrival, other.Inner, other.Arrival));
    }

    static readonly Dictionary<IDrawable, long> arrivals = new(InitialCapacity);
    static readonly Dictionary<IDrawGroup, long> groupArrivals = [];
    static readonly List<Entry> sorted = [];
    static long nextArrival;

    public static int Count => arrivals.Count;

    public static void Add(IDrawable drawable) => arrivals.TryAdd(drawable, nextArrival++);

    public static void Remove(IDrawable drawable) => arrivals.Remove(drawable);

    /// <summary>Whether <see cref="Draw"/> would find anything: passes without work are left out.</summary>
    public static bool Any(DrawStage stage, int layerMask)
    {
        foreach (var entry in sorted)
            if (TakesPart(entry.Drawable, stage, layerMask)) return true;
        return false;
    }

    /// <param name="material">What drawables find in use; the sprite material unless given.</param>
    public static void Draw(Batch batch, DrawStage stage, int layerMask, Material? material = null)
    {
        batch.Stage = stage;
        foreach (var entry in sorted)
        {
            if (!TakesPart(entry.Drawable, stage, layerMask)) continue;
            try
            {
                batch.Use(material ?? Material.Sprite);
                entry.Drawable.Draw(batch);
            }
            catch (Exception fault) when (Log.Survives(fault, entry.Drawable)) { }
        }
    }

    /// <summary>Once a frame, before the cameras draw.</summary>
    internal static void Sort()
    {
        groupArrivals.Clear();
        foreach (var (drawable, arrival) in arrivals)
            if (drawable.Group is { } group)
                groupArrivals[group] = Math.Min(arrival, groupArrivals.GetValueOrDefault(group, arrival));

        sorted.Clear();
        foreach (var (drawable, arrival) in arrivals)
        {
            var key = drawable.SortKey;
            sorted.Add(drawable.Group is { } group
                ? new(drawable, group.SortKey, groupArrivals[group], key, arrival)
                : new(drawable, key, arrival, key, arrival));
        }
        CollectionsMarshal.AsSpan(sorted).Sort();
    }

    internal static void Clear()
    {
        arrivals.Clear();
        sorted.Clear();
    }

    static bool TakesPart(IDrawable drawable, DrawStage stage, int layerMask) =>
        (drawable.Stages & stage) != 0 && (layerMask >> drawable.Layer & 1) != 0;
}
