namespace Vesk.Utils.Components;

// Which rows are selected. A row keeps its selection while it is out of sight.
public sealed partial class ScrollView
{
    public enum SelectionMode { Disable, Single, Multi }

    public const int NoLimit = -1;

    /// <summary>Show or hide the cell's mark. Follows every filling, too.</summary>
    public Delegates.D_GOIntBool? onItemSelectedUpdate;

    /// <summary>With <see cref="None"/> when several rows have changed at once.</summary>
    public Delegates.D_IntBool? onSelectChange;

    /// <summary>Whether a click on this row may change the selection.</summary>
    public Delegates.D_Int_Bool? clickSelectEnable;

    /// <summary>The row was refused, because the limit is reached.</summary>
    public Delegates.D_IntInt? onSelectionFail;

    public SelectionMode selectionMode;
    public int selectionMultiMax = NoLimit;

    /// <summary>At the limit the oldest selection gives way to the new one.</summary>
    public bool selectionMultiMaxWarp;

    /// <summary>A click on a selected cell deselects it.</summary>
    public bool selectionInvert = true;

    /// <summary>The path within a cell whose click selects it.</summary>
    public string selectionBtnName = "";

    readonly List<int> selection = [];

    /// <summary>Oldest first.</summary>
    public IReadOnlyList<int> SelectedIndexs => selection;

    public int SelectedIndex => selectionMode == SelectionMode.Single && selection is [int only] ? only : None;

    public void SetSelectionMode(SelectionMode mode)
    {
        SelectClear();
        selectionMode = mode;
    }

    public bool SelectGet(int index) => selection.Contains(index);

    public void SelectSet(int index, bool value, bool triggerEvt = true)
    {
        if (selectionMode == SelectionMode.Disable || SelectGet(index) == value) return;
        if (value && !MakeRoomInSelection())
        {
            if (triggerEvt) onSelectionFail?.Invoke(index, 0);
            return;
        }
        Mark(index, value);
        if (triggerEvt) onSelectChange?.Invoke(index, value);
    }

    public void SelectSet(int[] indexs, bool[] values, bool triggerEvt = true)
    {
        foreach (var (index, value) in indexs.Zip(values)) SelectSet(index, value, triggerEvt);
    }

    public void SelectAll()
    {
        if (selectionMode != SelectionMode.Multi) Debug.LogError("选中所有必须在多选模式下使用");
        for (int index = 0; index < DataCount; index++) SelectSet(index, true, triggerEvt: false);
        onSelectChange?.Invoke(None, false);
    }

    /// <summary>A single selection tells its owner even when there was none, so that the owner can clear its display.</summary>
    public void SelectClear()
    {
        if (selectionMode == SelectionMode.Single && selection is []) onSelectChange?.Invoke(None, false);
        else DeselectFrom(int.MinValue);
    }

    /// <summary>Drops what is selected beyond the last row.</summary>
    public void SelectFix() => DeselectFrom(DataCount);

    internal void SelectByClick(ScrollViewItem item)
    {
        if (clickSelectEnable?.Invoke(item.Index) != false) SelectSet(item.Index, !(selectionInvert && item.Selected));
    }

    void DeselectFrom(int firstIndex)
    {
        var dropped = selection.FindAll(index => index >= firstIndex);
        if (dropped is []) return;
        for (int i = dropped.Count - 1; i >= 0; i--) Mark(dropped[i], false);
        onSelectChange?.Invoke(selectionMode == SelectionMode.Single ? dropped[0] : None, false);
    }

    bool MakeRoomInSelection()
    {
        bool isSingle = selectionMode == SelectionMode.Single;
        int limit = isSingle ? 1 : selectionMultiMax;
        if (limit == NoLimit || selection.Count < limit) return true;
        if (selection is [] || !(isSingle || selectionMultiMaxWarp)) return false;
        Mark(selection[0], false);
        return true;
    }

    void Mark(int index, bool selected)
    {
        if (selected) selection.Add(index);
        else selection.Remove(index);
        GetScrollViewItem(index)?.SetSelected(selected);
    }
}
