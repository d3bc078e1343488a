using Engine.Animation;
using Engine.Interface;

namespace Vesk.Utils.Components;

/// <summary>The way a list scrolls. The numbers are those of the axes.</summary>
public enum Arrangement { Horizontal, Vertical }

// Where the cells and the content stand. A line is a row of a vertical list and a column of a horizontal one.
public sealed partial class ScrollView
{
    public int maxPerLine = 1;
    public Arrangement arrangement = Arrangement.Vertical;

    /// <summary>Between the lines. The cells of one line are spread evenly.</summary>
    public float arrangementSpace;

    /// <summary>Content that is shorter than the viewport cannot be pulled.</summary>
    public bool cancelDragIfUnderfill = true;

    /// <summary>Content that is shorter than the viewport stands in its middle.</summary>
    public bool middleIfUnderfill;

    /// <summary>Follows a viewport that changes its size.</summary>
    public bool supportDynamicSize;

    /// <summary>Cells count to the right and downwards.</summary>
    static readonly Vector2 Forwards = new(1, -1);

    Vector2 viewportSize, cellSize, cellSpace, cellOffset;
    int viewLineCount;
    ScrollMovement? movementBeforeLock;
    bool isCentred;
    Tween? move;

    bool IsVertical => arrangement == Arrangement.Vertical;
    int Along => (int)arrangement;
    int Across => 1 - Along;
    Vector2 StartEdge => IsVertical ? new(0.5f, 1) : new(0, 0.5f);
    Vector2 Pitch => cellSize + cellSpace;
    LayoutBox Viewport => scrollRect.Viewport ?? scrollRect.Box;
    float HiddenLength => content.Size[Along] - viewportSize[Along];

    /// <summary>The content moves against the way the cells count.</summary>
    float ScrollSign => -Forwards[Along];

    int FirstLineInSight => (int)(Math.Max(0, ContentPosition * ScrollSign) / Pitch[Along]);

    float ContentPosition
    {
        get => content.AnchoredPosition[Along];
        set => content.AnchoredPosition = content.AnchoredPosition.WithElement(Along, value);
    }

    public void SetDataCount(int count, bool forceRefreshContentSize = false)
    {
        if (count == DataCount && !forceRefreshContentSize) return;
        DataCount = count;
        int lines = (count + maxPerLine - 1) / maxPerLine;
        content.PreferredSize = viewportSize.WithElement(Along, Pitch[Along] * lines + cellSpace[Along]);
        UpdateUnderfill();
    }

    /// <summary>Of the cell's pivot, in the content's space.</summary>
    public Vector2 GetItemLocalPosition(int dataIndex)
    {
        var (line, place) = Math.DivRem(dataIndex, maxPerLine);
        Vector2 steps = IsVertical ? new(place, line) : new(line, place);
        return cellOffset + (cellSpace + Pitch * steps) * Forwards;
    }

    /// <param name="precise">The gaps between the cells belong to none.</param>
    public int GetIndexByLocalPosition(Vector2 point, bool precise)
    {
        var steps = Vector2.Round((point - GetItemLocalPosition(0)) * Forwards / Pitch);
        int index = (int)steps[Along] * maxPerLine + (int)steps[Across];
        if (steps[Across] < 0 || steps[Across] >= maxPerLine || !IsRow(index)) return None;
        bool isOnCell = Vector2.LessThanOrEqualAll(Vector2.Abs(point - GetItemLocalPosition(index)), cellSize / 2);
        return isOnCell || !precise ? index : None;
    }

    /// <summary>Brings the row's line to the start, as far as the content's end allows.</summary>
    public void MoveToIndex(int dataIndex, float moveTime = 0)
    {
        int line = Math.Max(0, Math.Min(dataIndex, DataCount - 1)) / maxPerLine;
        SetContentPosition((Pitch[Along] * line - cellSpace[Along]) * ScrollSign, moveTime);
    }

    /// <param name="value">See <see cref="ScrollValue"/>.</param>
    public void MoveToScrollValue(float value, float moveTime = 0) =>
        SetContentPosition((IsVertical ? 1 - value : -value) * HiddenLength, moveTime);

    /// <param name="position">Grows as a vertical list is scrolled down, falls as a horizontal one is scrolled right.</param>
    public void SetContentPosition(float position, float time = 0)
    {
        if (isCentred) return;
        position = Math.Clamp(position * ScrollSign, 0, Math.Max(0, HiddenLength)) * ScrollSign;
        move?.Kill();
        scrollRect.Velocity = Vector2.Zero;
        if (time > 0) move = Tween.To(ContentPosition, position, time, Scroll).Unscaled().BoundTo(this);
        else Scroll(position);
    }

    /// <summary>Reports whether more than a line is hidden beyond each end. Null switches it off.</summary>
    public void SetOnContentExceed(Delegates.D_BoolBool? listener)
    {
        var edges = Edges();
        edges.spaceExceed = Pitch[Along];
        edges.onExceedChange = listener;
    }

    /// <summary>Reports whether the content is pulled this far past each end. Null switches it off.</summary>
    public void SetOnContentBreak(Delegates.D_BoolBool? listener, float breakSpace = 100)
    {
        var edges = Edges();
        edges.spaceBreak = breakSpace;
        edges.onBreakChange = listener;
    }

    ScrollRectContent Edges()
    {
        Init();
        var edges = scrollRect.Object.GetOrAdd<ScrollRectContent>();
        edges.arrangement = arrangement;
        return edges;
    }

    void Scroll(float position)
    {
        ContentPosition = position;
        UpdateScroll();
    }

    void InitView()
    {
        viewportSize = Viewport.Size;
        content.AnchorMin = content.AnchorMax = content.Pivot = StartEdge;
        content.PreferredSize = viewportSize.WithElement(Along, 0);
        content.AnchoredPosition = Vector2.Zero;

        var template = itemOriginal.Box();
        itemOriginal.Active = false;
        cellSize = template.Size * itemOriginal.LocalScale;
        cellSpace = ((viewportSize - cellSize * maxPerLine) / (maxPerLine + 1)).WithElement(Along, arrangementSpace);
        var upperLeft = new Vector2(content.Rect.Left, content.Rect.Top);
        cellOffset = upperLeft + cellSize * (template.Pivot - Vector2.UnitY);
        viewLineCount = (int)MathF.Ceiling(viewportSize[Along] / Pitch[Along]) + 1;
    }

    void FitToViewport()
    {
        if (Viewport.Size == viewportSize) return;
        float position = ContentPosition;
        InitView();
        if (DataCount == 0) return;
        New(DataCount, resetContentPos: false, clearSelection: false, forceRefreshContentSize: true);
        SetContentPosition(position);
    }

    void UpdateUnderfill()
    {
        bool overflows = HiddenLength > 0;
        if (overflows && movementBeforeLock is { } movement)
        {
            scrollRect.Movement = movement;
            movementBeforeLock = null;
        }
        else if (!overflows && (cancelDragIfUnderfill || middleIfUnderfill))
        {
            movementBeforeLock ??= scrollRect.Movement;
            scrollRect.Movement = ScrollMovement.Clamped;
        }

        if (!middleIfUnderfill || (overflows && !isCentred)) return;
        isCentred = !overflows;
        scrollRect.Enabled = overflows;
        ContentPosition = overflows ? 0 : HiddenLength / 2 * ScrollSign;
    }
}
