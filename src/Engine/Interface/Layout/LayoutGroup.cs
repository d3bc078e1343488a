namespace Engine.Interface;

/// <summary>Arranges the active children of its node.</summary>
public abstract class LayoutGroup : Widget, IContent
{
    readonly List<LayoutBox> members = [];

    public Sides Padding { get; set => Change(ref field, value); }

    /// <summary>Between neighbours: across and down.</summary>
    public Vector2 Gap { get; set => Change(ref field, value); }

    /// <summary>Where the children stand when they leave space.</summary>
    public Alignment Alignment { get; set => Change(ref field, value); }

    public Vector2 Measure(float space) => MeasureInside(Members(), space - Padding.Sum.X) + Padding.Sum;

    internal void Arrange() => ArrangeInside(Members(), new(Padding.Left, Padding.Top), Box.Size - Padding.Sum);

    protected abstract Vector2 MeasureInside(List<LayoutBox> children, float space);

    /// <param name="corner">Of the space inside the padding, from the upper left; y points down here.</param>
    protected abstract void ArrangeInside(List<LayoutBox> children, Vector2 corner, Vector2 space);

    List<LayoutBox> Members()
    {
        members.Clear();
        for (int i = 0; i < Object.Children.Count; i++)
            if (Object.Children[i] is { Active: true } child && child.Get<LayoutBox>() is { IgnoresLayout: false } box)
                members.Add(box);
        return members;
    }
}

/// <summary>
/// A row or a column. Along the line each child takes its size or its content's, and those that grow share the rest.
/// Across it a child without a size takes all the space.
/// </summary>
public sealed class LineLayout : LayoutGroup
{
    public bool IsColumn { get; set => Change(ref field, value); }

    int Along => IsColumn ? 1 : 0;
    int Across => IsColumn ? 0 : 1;

    protected override Vector2 MeasureInside(List<LayoutBox> children, float space)
    {
        var total = Vector2.Zero;
        foreach (var child in children)
        {
            var size = MeasureChild(child, space);
            total[Along] += size[Along];
            total[Across] = Math.Max(total[Across], size[Across]);
        }
        total[Along] += Gap[Along] * Math.Max(0, children.Count - 1);
        return total;
    }

    protected override void ArrangeInside(List<LayoutBox> children, Vector2 corner, Vector2 space)
    {
        float spare = space[Along] - MeasureInside(children, space.X)[Along], growth = 0;
        foreach (var child in children) growth += child.Grow;
        if (growth == 0) corner[Along] += spare * Alignment.Share()[Along];

        foreach (var child in children)
        {
            Vector2 size = MeasureChild(child, space.X), place = corner;
            if (growth > 0) size[Along] += spare * child.Grow / growth;
            if (child.PreferredSize[Across] is not > 0) size[Across] = space[Across];
            place[Across] += (space[Across] - size[Across]) * Alignment.Share()[Across];
            child.Occupy(place, size);
            corner[Along] += size[Along] + Gap[Along];
        }
    }

    Vector2 MeasureChild(LayoutBox child, float space) => Layout.Measure(child, IsColumn ? space : float.PositiveInfinity);
}

/// <summary>Equal cells. With neither columns nor rows given, a line holds as many as fit.</summary>
public sealed class GridLayout : LayoutGroup
{
    const float Slack = 0.01f;

    public Vector2 Cell { get; set => Change(ref field, value); }
    public int Columns { get; set => Change(ref field, value); }
    public int Rows { get; set => Change(ref field, value); }
    public bool FillsColumnsFirst { get; set => Change(ref field, value); }

    protected override Vector2 MeasureInside(List<LayoutBox> children, float space)
    {
        var (columns, rows) = Shape(children.Count, space);
        return Vector2.Max(Vector2.Zero, new Vector2(columns, rows) * (Cell + Gap) - Gap);
    }

    protected override void ArrangeInside(List<LayoutBox> children, Vector2 corner, Vector2 space)
    {
        var (columns, rows) = Shape(children.Count, space.X);
        corner += (space - MeasureInside(children, space.X)) * Alignment.Share();
        for (int i = 0; i < children.Count; i++)
        {
            Vector2 cell = FillsColumnsFirst ? new(i / rows, i % rows) : new(i % columns, i / columns);
            children[i].Occupy(corner + cell * (Cell + Gap), Cell);
        }
    }

    (int Columns, int Rows) Shape(int count, float space)
    {
        int columns = Math.Max(1, ColumnsFor(count, space));
        return (columns, Rows > 0 ? Rows : (count + columns - 1) / columns);
    }

    int ColumnsFor(int count, float space)
    {
        if (Columns > 0) return Columns;
        if (Rows > 0) return (count + Rows - 1) / Rows;
        if (float.IsInfinity(space)) return count;
        return (int)((space + Gap.X + Slack) / (Cell.X + Gap.X));
    }
}
