namespace Engine.Entities;

// A world has space for one range: millions of entities that cost nothing but their components.
public sealed partial class EntityManager
{
    int rangesMade;

    /// <summary>Empty while there is none.</summary>
    public EntityRange Range { get; private set; }

    /// <summary>Makes the range. Its entities exist at once and have nothing yet.</summary>
    public EntityRange CreateRange(int count)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(count);
        if (Range.Count > 0) throw new InvalidOperationException("The world has a range already.");
        return Range = new(FirstOfRange, count, ++rangesMade);
    }

    /// <summary>Its handles die and its columns are let go.</summary>
    public void DestroyRange()
    {
        foreach (var store in stores) store?.RemoveFromPage(FirstOfRange >> Bitmap.PageShift);
        Range = default;
    }

    /// <summary>Gives the component to the whole range or a slice of it. Nothing is written: a new one is zero.</summary>
    public void AddToAll<T>(EntityRange slice) where T : struct, IComponent
    {
        if (slice.Count == 0) return;
        Require(slice[0]);
        Store<T>().Present.AddRun(slice.First, slice.Count);
        if (!ComponentType<T>.IsTag) Column<T>();
    }

    /// <summary>Gives a tag to those of 64 neighbours in the range whose bits are set.</summary>
    public void AddToSome<T>(Entity first, ulong which) where T : struct, IComponent
    {
        if (!ComponentType<T>.IsTag) throw new ArgumentException("Only a tag has no value.");
        Require(first);
        Store<T>().Present.AddSome(first.Index, which);
    }

    public void AddToAll<T>(EntityRange slice, in T component) where T : struct, IComponent
    {
        AddToAll<T>(slice);
        if (slice.Count > 0 && !ComponentType<T>.IsTag)
            Column<T>().AsSpan(slice.First - Range.First, slice.Count).Fill(component);
    }

    /// <summary>
    /// The component of the whole range as a plain array, by offset, valid until the range is destroyed. Where an
    /// entity lacks the component its value is zero; writing there does not add it, so write only where it is present.
    /// </summary>
    public T[] Column<T>() where T : struct, IComponent => Range.Count == 0 ? [] : Store<T>().Column(Range);
}
