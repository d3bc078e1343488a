using Engine.Interface;
using Engine.Scene;

namespace Vesk.Utils.Components;

/// <summary>
/// A list or grid of any length that has cells only for what its viewport shows. The owner keeps the data: it sets
/// <see cref="onItemUpdate"/>, calls <see cref="New"/>, and after changing its rows says what it has done.
/// This file: which rows have a cell.
/// </summary>
public sealed partial class ScrollView : Behaviour
{
    /// <summary>The index of a cell that shows no row, and of no selection.</summary>
    public const int None = -1;

    /// <summary>Fill the cell from this row, or clear it for <see cref="None"/>. The cell may still be inactive.</summary>
    public Delegates.D_GOInt? onItemUpdate;

    /// <summary>A cell was released from this place among the live ones.</summary>
    public Delegates.D_GOInt? onItemHide;

    /// <summary>The cell's row has a new index, because others came or went before it.</summary>
    public Delegates.D_GOInt? onItemIndexChange;

    /// <summary>With the child of <see cref="itemClickNames"/> that was clicked.</summary>
    public Delegates.D_GOInt? onItemClick;

    public Delegates.D? onNewFinish;
    public Delegates.D_Float? onScrollValueChange;

    /// <summary>That of its own node unless set.</summary>
    public ScrollRect scrollRect = null!;

    /// <summary>That of the scroll rect unless set.</summary>
    public LayoutBox content = null!;

    public SceneObject itemOriginal = null!;

    /// <summary>Paths within a cell.</summary>
    public string[] itemClickNames = [];

    /// <summary>The live cells, by ascending index.</summary>
    readonly List<ScrollViewItem> itemList = [];
    readonly Queue<ScrollViewItem> itemQueue = [];

    int startIndex;
    bool inited;

    public int DataCount { get; private set; }

    /// <summary>0 at the left or the bottom, 1 at the right or the top; -1 until it has been scrolled.</summary>
    public float ScrollValue { get; private set; } = -1;

    /// <summary>The most cells that are live at once.</summary>
    public int ViewItemCount => viewLineCount * maxPerLine;

    public void New(int dataCount, bool resetContentPos = true, bool clearSelection = true, bool forceRefreshContentSize = false)
    {
        Init();
        Release(0, int.MaxValue);
        SetDataCount(dataCount, forceRefreshContentSize);
        if (resetContentPos) SetContentPosition(0);
        UpdateItems();
        if (clearSelection) SelectClear();
        else SelectFix();
        onNewFinish?.Invoke();
    }

    public void Insert(int dataIndexStart, int count = 1)
    {
        if (count < 1)
        {
            Debug.LogError($" ScrollView.Insert count error:,count = {count}");
            return;
        }
        int start = Math.Clamp(dataIndexStart, 0, DataCount);
        if (dataIndexStart < start) Debug.LogWarning(" ScrollViewAdapt.Insert 位置<0,0,已修正为0。insertIndex=0");
        if (dataIndexStart > start)
            Debug.LogWarning($" ScrollViewAdapt.Insert 位置>dataCount,已修正为dataCount,dataCount={start},insertIndex={start}");
        Shift(start, count);
    }

    public void Remove(int dataIndexStart, int count = 1)
    {
        int end = dataIndexStart + count - 1;
        if (dataIndexStart < 0 || count < 0 || end >= DataCount)
        {
            Debug.LogError($"ScrollView.Remove超出范围,dataCount={DataCount},dataIndexStart={dataIndexStart},dataIndexEnd={end}");
            return;
        }
        for (int index = end; index >= dataIndexStart; index--) SelectSet(index, false);
        Release(dataIndexStart, end);
        Shift(dataIndexStart, -count);
    }

    /// <summary>The selection stays with the places, not with the rows.</summary>
    public void Swap(int dataIndex1, int dataIndex2)
    {
        if (!IsRow(dataIndex1)) Debug.LogError($"SwapItem超出范围,dataIndex1={dataIndex1},dataCount={DataCount}");
        else if (!IsRow(dataIndex2)) Debug.LogError($"SwapItem超出范围,dataIndex2={dataIndex2},dataCount={DataCount}");
        else
        {
            UpdateData(dataIndex1);
            UpdateData(dataIndex2);
        }
    }

    /// <summary>Has the row's cell filled anew, if it has one.</summary>
    public void UpdateData(int dataIndex) => GetScrollViewItem(dataIndex)?.UpdateData();

    /// <summary>Null while the row is out of sight.</summary>
    public ScrollViewItem? GetScrollViewItem(int dataIndex)
    {
        foreach (var item in itemList)
            if (item.Index == dataIndex) return item;
        return null;
    }

    public SceneObject? GetGameObject(int dataIndex) => GetScrollViewItem(dataIndex)?.Object;

    public ScrollViewItem[] GetScrollViewItems() => [.. itemList];

    public List<SceneObject> GetGameObjects() => itemList.ConvertAll(item => item.Object);

    /// <summary>Whether a row of this index would have a cell.</summary>
    public bool IndexIsActive(int dataIndex) => dataIndex >= startIndex && dataIndex < startIndex + ViewItemCount;

    public void ClearEvt()
    {
        onItemHide = onItemUpdate = onItemIndexChange = onItemClick = null;
        onNewFinish = null;
        onScrollValueChange = null;
        onItemSelectedUpdate = null;
        onSelectChange = null;
        clickSelectEnable = null;
    }

    protected override void OnCreate() => Init();

    protected override void OnStart() => FitToViewport();

    protected override void OnLateUpdate()
    {
        if (supportDynamicSize) FitToViewport();
    }

    protected override void OnDestroy() => ClearEvt();

    void Init()
    {
        if (inited) return;
        inited = true;
        scrollRect ??= Object.Get<ScrollRect>()!;
        content ??= scrollRect.Content!;
        scrollRect.Vertical = IsVertical;
        scrollRect.Horizontal = !IsVertical;
        scrollRect.ValueChanged += OnScrollRectValueChanged;
        InitView();
    }

    bool IsRow(int dataIndex) => dataIndex >= 0 && dataIndex < DataCount;

    void OnScrollRectValueChanged(Vector2 position)
    {
        if (position[Along] != ScrollValue)
        {
            ScrollValue = position[Along];
            onScrollValueChange?.Invoke(ScrollValue);
        }
        UpdateScroll();
    }

    /// <summary>Rows have come or gone at this index: the cells and the selection behind it follow their rows.</summary>
    void Shift(int start, int by)
    {
        foreach (var item in itemList)
            if (item.Index >= start) item.SetIndex(item.Index + by);
        for (int i = 0; i < selection.Count; i++)
            if (selection[i] >= start) selection[i] += by;
        SetDataCount(DataCount + by);
        UpdateItems();
    }

    void UpdateScroll()
    {
        if (FirstLineInSight * maxPerLine != startIndex) UpdateItems();
    }

    /// <summary>Takes the cells from the rows out of sight and gives one to each row in sight that has none.</summary>
    void UpdateItems()
    {
        startIndex = FirstLineInSight * maxPerLine;
        int end = Math.Min(DataCount, startIndex + ViewItemCount);
        Release(0, startIndex - 1);
        Release(end, int.MaxValue);
        for (int position = 0; startIndex + position < end; position++)
            if (position == itemList.Count || itemList[position].Index != startIndex + position)
                CreateItemAt(position, startIndex + position);
    }

    void CreateItemAt(int position, int dataIndex)
    {
        var item = itemQueue.TryDequeue(out var spare) ? spare : MakeItem();
        item.SetData(dataIndex, SelectGet(dataIndex));
        item.Object.Active = true;
        itemList.Insert(position, item);
    }

    ScrollViewItem MakeItem()
    {
        var cell = itemOriginal.Instantiate(content.Object);
        var box = cell.Box();
        box.AnchorMin = box.AnchorMax = StartEdge;
        box.PreferredSize = itemOriginal.Box().Size;
        return cell.Add(new ScrollViewItem { List = this });
    }

    void Release(int firstIndex, int lastIndex)
    {
        for (int position = itemList.Count - 1; position >= 0; position--)
        {
            var item = itemList[position];
            if (item.Index < firstIndex || item.Index > lastIndex) continue;
            item.SetData(None, selected: false);
            item.Object.Active = false;
            itemQueue.Enqueue(item);
            itemList.RemoveAt(position);
            onItemHide?.Invoke(item.Object, position);
        }
    }
}
