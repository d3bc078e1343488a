using System.Runtime.InteropServices;

namespace Engine.Physics;

/// <summary>
/// Finds, among many boxes, the few near another one, at a cost that does not grow with their number. Fill it anew
/// whenever things have moved; once warm it allocates nothing.
/// </summary>
public sealed class BoxIndex<T>
{
    const float CellSize = 4;
    const int Buckets = 4096, InitialCapacity = 512;

    /// <summary>A box is filed under the cell of its lower left corner. Links count from 1, so that 0 ends a chain.</summary>
    readonly record struct Entry(T Item, Rect Box, int Column, int Row, int Next);

    readonly List<Entry> entries = new(InitialCapacity);
    readonly int[] chains = new int[Buckets];
    readonly List<int> hits = new(InitialCapacity);
    readonly List<T> found = new(InitialCapacity);
    Vector2 largest;

    public int Count => entries.Count;

    public void Clear()
    {
        foreach (ref var entry in CollectionsMarshal.AsSpan(entries)) Chain(entry.Column, entry.Row) = 0;
        entries.Clear();
        largest = default;
    }

    public void Add(T item, Vector2 point) => Add(item, new Rect(point, Vector2.Zero));

    public void Add(T item, Rect box)
    {
        var column = CellOf(box.Left);
        var row = CellOf(box.Bottom);
        entries.Add(new(item, box, column, row, Chain(column, row)));
        Chain(column, row) = entries.Count;
        largest = Vector2.MaxNumber(largest, box.Size);
    }

    /// <summary>Like <see cref="Touching"/>, for the square that reaches this far from the point.</summary>
    public ReadOnlySpan<T> Around(Vector2 point, float reach) => Touching(Rect.FromCenter(point, new(2 * reach)));

    /// <summary>
    /// The items whose boxes overlap or touch the area, in the order they were added. Valid until the next search.
    /// </summary>
    public ReadOnlySpan<T> Touching(Rect area)
    {
        var all = CollectionsMarshal.AsSpan(entries);
        var (left, right) = (CellOf(area.Left - largest.X), CellOf(area.Right));
        var bottom = CellOf(area.Bottom - largest.Y);
        var top = CellOf(area.Top);
        hits.Clear();

        if ((right - left + 1L) * (top - bottom + 1L) > all.Length)
        {
            for (int index = 0; index < all.Length; index++)
                if (all[index].Box.Touches(area)) hits.Add(index);
        }
        else
        {
            for (int row = bottom; row <= top; row++)
                for (int column = left; column <= right; column++)
                    for (int index = Chain(column, row) - 1; index >= 0; index = all[index].Next - 1)
                        if (all[index].Column == column && all[index].Row == row && all[index].Box.Touches(area)) hits.Add(index);
            hits.Sort();
        }

        found.Clear();
        foreach (int index in hits) found.Add(all[index].Item);
        return CollectionsMarshal.AsSpan(found);
    }

    /// <summary>Limited, so that a body flung to infinity cannot overflow the loops above.</summary>
    static int CellOf(float coordinate) => Math.Clamp(Round.Down(coordinate / CellSize), -(1 << 28), 1 << 28);

    ref int Chain(int column, int row) => ref chains[(column + row * 677) & (Buckets - 1)];
}
