using Engine.Interface;
using Engine.Scene;

namespace Vesk.Utils.Components;

/// <summary>A cell of a <see cref="ScrollView"/>, and the row that it shows at present.</summary>
public sealed class ScrollViewItem : Behaviour
{
    public int Index { get; private set; } = ScrollView.None;
    public bool Selected { get; private set; }

    internal ScrollView List { get; init; } = null!;

    /// <summary>Has the owner fill it anew.</summary>
    public void UpdateData()
    {
        List.onItemUpdate?.Invoke(Object, Index);
        if (List.selectionMode != ScrollView.SelectionMode.Disable) List.onItemSelectedUpdate?.Invoke(Object, Index, Selected);
    }

    internal void SetData(int index, bool selected)
    {
        Selected = selected;
        MoveTo(index);
        UpdateData();
    }

    internal void SetIndex(int index)
    {
        MoveTo(index);
        List.onItemIndexChange?.Invoke(Object, Index);
    }

    internal void SetSelected(bool value)
    {
        Selected = value;
        List.onItemSelectedUpdate?.Invoke(Object, Index, Selected);
    }

    protected override void OnCreate()
    {
        foreach (string path in List.itemClickNames) OnClick(path, child => List.onItemClick?.Invoke(child, Index));
        if (List.selectionBtnName != "") OnClick(List.selectionBtnName, _ => List.SelectByClick(this));
    }

    void MoveTo(int index)
    {
        Index = index;
        if (index != ScrollView.None) Object.LocalPosition = new(List.GetItemLocalPosition(index), 0);
    }

    void OnClick(string path, EventTriggerListener.VoidDelegate handler)
    {
        var child = Object.Find(path)!;
        (child.Get<Graphic>() ?? child.Add<TouchArea>()).TakesPointers = true;
        EventTriggerListener.Get(child).onClick += handler;
    }
}
