using Engine.Interface;
using Engine.Scene;
using Engine.Time;
using Vesk.Utils.Components;

namespace Thornveil;

/// <summary>
/// A list of which one row is always selected: the one in the middle of the viewport, or at its top. Set the callbacks,
/// then call <see cref="Rebuild"/>.
/// </summary>
public sealed class CraftingItemScrollView : ScrollViewCircle
{
    /// <summary>Units a second.</summary>
    const float GlideVelocity = 1600;

    /// <summary>An index has lost or gained the selection. It has no row while it is out of sight.</summary>
    public Action<SceneObject?, int, bool>? onSelectIndexChange;

    /// <summary>Whether a click may select this row.</summary>
    public Func<SceneObject, int, bool>? onItemClick;

    /// <summary>True when a glide starts; false when it ends, or when there was no need of one.</summary>
    public Action<bool>? onGotoCallBack;

    public bool alignItemsToTop;
    public int dataCount;

    SceneObject? selectedRow;
    int? glideTarget;

    float ViewportHeight => (ScrollRect.Viewport ?? ScrollRect.Box).Size.Y;
    bool CanScroll => dataCount > 1 && !(alignItemsToTop && ViewportHeight >= cellSizeY * dataCount);
    float MaxOffset => CanScroll ? cellSizeY * (dataCount - 1) : 0;
    bool HoldsEveryRow => itemCount >= dataCount;

    // The ring stays within the data, so that one of as many rows as there are entries shows them all.
    protected override int FirstIndex => Math.Clamp(
        alignItemsToTop ? (int)(Offset / cellSizeY) : RowsScrolled - itemCount / 2, 0, Math.Max(0, dataCount - itemCount));

    public bool IsValidIndex(int index) => index >= 0 && index < dataCount;

    public override bool IsScroll() => glideTarget is not null || base.IsScroll();

    /// <summary>Shows <c>count</c> entries in at most <c>maxItemCount</c> rows, and selects the first.</summary>
    public void Rebuild(int count, int maxItemCount)
    {
        dataCount = count;
        itemCount = Math.Min(count, maxItemCount);
        Init();
    }

    public override void Reset()
    {
        EndGlide();
        ScrollRect.Vertical = CanScroll;
        CenterIndex = dataCount > 0 ? -1 : 0;
        selectedRow = null;
        var rows = ScrollRect.Content!.Object.Children;
        for (int place = 0; place < rows.Count; place++) rows[place].Find("SelectedImage")?.Active = false;
        base.Reset();
    }

    /// <summary>Scrolls to the entry, unless all are in sight anyway.</summary>
    public void SelectIndex(int index)
    {
        if (!IsValidIndex(index)) return;
        EndGlide();
        if (CanScroll) StopAt(index * cellSizeY);
        else Select(index);
    }

    /// <summary>Like <see cref="SelectIndex"/>, but a list that is longer than its ring stays where it is.</summary>
    public void SetCenterIndex(int index)
    {
        if (HoldsEveryRow) SelectIndex(Clamp(index));
        else Select(Clamp(index));
    }

    /// <summary>Selects the entry this many rows further on, and glides there if the list is longer than its ring.</summary>
    public void ScrollToIndexOffset(int rows)
    {
        if (dataCount == 0) return;
        if (HoldsEveryRow) SelectIndex(Clamp(CenterIndex + rows));
        else glideTarget = Clamp(CenterIndex + rows);
        onGotoCallBack?.Invoke(glideTarget is not null);
    }

    /// <summary>Has the entry's row filled anew, if it has one.</summary>
    public void UpdateIndex(int index)
    {
        if (RowOf(index) is { } row) onItemUpdate?.Invoke(row, index);
    }

    public void RefreshVisibleItems()
    {
        for (int index = FirstIndex; index < FirstIndex + itemCount; index++) UpdateIndex(index);
    }

    protected override bool Exists(int index) => IsValidIndex(index);

    protected override float HeightOf(int index) => (alignItemsToTop ? (ViewportHeight - cellSizeY) / 2 : 0) - index * cellSizeY;

    protected override SceneObject MakeRow()
    {
        var row = base.MakeRow();
        foreach (var graphic in row.AllInChildren<Graphic>()) graphic.TakesPointers = false;
        (row.Get<Graphic>() ?? row.Add<TouchArea>()).TakesPointers = true;
        EventTriggerListener.Get(row).onClick = OnRowClicked;
        return row;
    }

    protected override void Settle()
    {
        if (ScrollRect.IsDragging) EndGlide();
        if (glideTarget is { } target)
        {
            StopAt(Scalar.MoveTowards(Offset, target * cellSizeY, GlideVelocity * Clock.UnscaledDelta));
            if (Offset == target * cellSizeY) EndGlide();
        }
        else if (Offset < 0 || Offset > MaxOffset) StopAt(Math.Clamp(Offset, 0, MaxOffset));
        else base.Settle();
    }

    protected override void OnScrolled()
    {
        if (dataCount > 0) Select(Clamp(RowsScrolled));
    }

    int Clamp(int index) => Math.Max(0, Math.Min(index, dataCount - 1));

    void Select(int index)
    {
        var row = RowOf(index);
        if (index == CenterIndex && row == selectedRow) return;
        int before = CenterIndex;
        CenterIndex = index;
        if (selectedRow is not null) onSelectIndexChange?.Invoke(selectedRow, before, false);
        selectedRow = row;
        onSelectIndexChange?.Invoke(row, index, true);
    }

    void EndGlide()
    {
        if (glideTarget is null) return;
        glideTarget = null;
        onGotoCallBack?.Invoke(false);
    }

    void OnRowClicked(SceneObject row)
    {
        if (glideTarget is null && IndexOf(row) is { } index && onItemClick?.Invoke(row, index) != false) SelectIndex(index);
    }
}
