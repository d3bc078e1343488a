using Engine.Animation;
using Engine.Interface;
using Engine.Scene;

namespace Vesk.Utils.Components;

/// <summary>
/// Fixed slots, each with one item and its data; dragging one onto another swaps them. Speeds are units a second, and 0
/// means at once.
/// </summary>
public sealed class DragGrid : Behaviour
{
    public const int None = -1;

    public Delegates.D_IntInt? onSwapItem;
    public Delegates.D_Int? onAddItem, onItemClick;
    public Delegates.D_GOInt? onRemoveItem;

    /// <summary>How fast a slot that is let go flies home.</summary>
    public float fixPositionSpeed = 1500;

    /// <summary>An item that is dropped outside every slot is destroyed.</summary>
    public bool outRemove;

    public bool swap = true, dragEnabled = true, clickEnabled = true, clickEnabledOnEmpty, revertOnEndDrag;
    public LayoutBox? area;

    /// <summary>Where an item sits in its slot.</summary>
    public Vector2 itemLocalPos;

    List<Slot> slots = [];
    Vector2 slotSize;

    /// <summary>Every child becomes a slot.</summary>
    public void Init(float itemW, float itemH)
    {
        if (Object.Children.Count == 0) Debug.LogError("DragGrid未找到初始化Child。");
        else SetUp(new(itemW, itemH), Object.Children);
    }

    public void Init(float itemW, float itemH, IEnumerable<Vector2> positions) =>
        SetUp(new(itemW, itemH),
            positions.Select((place, i) => new SceneObject($"{i}", Object) { LocalPosition = new(place, 0) }));

    /// <param name="index">For <see cref="None"/>, the first empty slot. What lay in the slot is destroyed.</param>
    public bool Add(int index, SceneObject item, object? itemData, bool evt = true, float tweenSpeed = 0)
    {
        if (index == None) index = GetEmptyIndex();
        if (index == None || !Exists(index, "DragGrid.Add index超出")) return false;
        slots[index].Item?.Destroy();
        Put(index, item, itemData, tweenSpeed);
        if (evt) onAddItem?.Invoke(index);
        return true;
    }

    public bool Remove(int index, bool destroyItem, bool evt = true, Vector2 tweenWorldPosition = default, float tweenSpeed = 0)
    {
        if (!Exists(index, "DragGrid.Remove index超出") || slots[index].Item is not { } item) return false;
        Put(index, null, null, 0);
        Fly(item, item.Parent!.ToLocal(tweenWorldPosition), tweenSpeed, () =>
        {
            if (evt) onRemoveItem?.Invoke(item, index);
            if (destroyItem) item.Destroy();
        });
        return true;
    }

    public bool RemoveByData(
        object itemData, bool destroyItem, bool evt = true, Vector2 tweenWorldPosition = default, float tweenSpeed = 0)
    {
        int index = GetIndexByData(itemData);
        return index != None && Remove(index, destroyItem, evt, tweenWorldPosition, tweenSpeed);
    }

    public void RemoveAll(bool destroyItem, bool evt = true, Vector2 tweenWorldPosition = default, float tweenSpeed = 0)
    {
        for (int index = 0; index < slots.Count; index++) Remove(index, destroyItem, evt, tweenWorldPosition, tweenSpeed);
    }

    public void Swap(int index0, int index1, bool evt = true, float tweenSpeed = 0)
    {
        if (!Exists(index0, "DragGrid.Remove index0超出") || !Exists(index1, "DragGrid.Remove index1超出")) return;
        Slot first = slots[index0], second = slots[index1];
        Put(index0, second.Item, second.Data, tweenSpeed);
        Put(index1, first.Item, first.Data, tweenSpeed);
        if (evt) onSwapItem?.Invoke(index0, index1);
    }

    public void SetItemData(int index, object? itemData) => slots[index] = slots[index] with { Data = itemData };

    public int GetIndexByData(object data) => slots.FindIndex(slot => data.Equals(slot.Data));

    public int GetEmptyIndex(bool fromHead = true) =>
        fromHead ? slots.FindIndex(slot => slot.Item is null) : slots.FindLastIndex(slot => slot.Item is null);

    public SceneObject? GetItem(int index) => slots[index].Item;

    public object? GetItemData(int index) => slots[index].Data;

    public SceneObject?[] GetItems(int fromIndex = None, int toIndex = None) =>
        [.. Between(fromIndex, toIndex).Select(slot => slot.Item)];

    public object?[] GetItemDatas(int fromIndex = None, int toIndex = None) =>
        [.. Between(fromIndex, toIndex).Select(slot => slot.Data)];

    /// <summary>In the world.</summary>
    public Vector2 GetItemPosition(int index) => slots[index].Handler.Object.ToWorld(itemLocalPos);

    static void Fly(SceneObject node, Vector2 to, float speed, Action arrived)
    {
        Tweens.Kill(node);
        var from = node.LocalPosition.AsVector2();
        float seconds = speed > 0 ? Vector2.Distance(from, to) / speed : 0;
        var flight = Tween.To(() => from, to, seconds, place => node.LocalPosition = new(place, 0))
            .BoundTo(node).OnComplete(arrived);
        if (seconds == 0) flight.Complete();
    }

    /// <summary>The slot cannot be dragged meanwhile.</summary>
    static void FlyInto(Slot slot, SceneObject node, Vector2 to, float speed)
    {
        slot.Handler.Enabled = false;
        Fly(node, to, speed, () => slot.Handler.Enabled = true);
    }

    IEnumerable<Slot> Between(int first, int last) => slots.Take(last == None ? slots.Count : last + 1).Skip(first);

    bool Exists(int index, string complaint)
    {
        if (index >= 0 && index < slots.Count) return true;
        Debug.LogError(complaint);
        return false;
    }

    void SetUp(Vector2 size, IEnumerable<SceneObject> nodes)
    {
        slotSize = size;
        slots = [.. nodes.Select(MakeSlot)];
    }

    Slot MakeSlot(SceneObject node, int index)
    {
        node.Box().Size = slotSize;
        (node.Get<Graphic>() ?? node.Add<TouchArea>()).TakesPointers = true;
        var handler = node.GetOrAdd<DragHandler>();
        handler.revertOnEndDrag = revertOnEndDrag;
        handler.area = area;
        handler.dragEnabled = dragEnabled;
        handler.clickEnabled = clickEnabled;
        handler.data = index;
        handler.onBeginDrag = (_, _, _) => node.SiblingIndex = int.MaxValue;
        handler.onEndDragLocal = (_, position, _) => Drop(index, position.AsVector2());
        handler.onClick = _ =>
        {
            if (clickEnabledOnEmpty || slots[index].Item is not null) onItemClick?.Invoke(index);
        };
        return new(handler, node.LocalPosition.AsVector2());
    }

    void Put(int index, SceneObject? item, object? data, float speed)
    {
        var slot = slots[index] = slots[index] with { Item = item, Data = data };
        if (item is null) return;
        item.SetParent(slot.Handler.Object, keepWorld: true);
        FlyInto(slot, item, itemLocalPos, speed);
    }

    void Drop(int index, Vector2 position)
    {
        int hit = Enumerable.Range(0, slots.Count)
            .Where(i => Vector2.LessThanOrEqualAll(Vector2.Abs(slots[i].Home - position), slotSize))
            .OrderBy(i => Vector2.Distance(slots[i].Home, position))
            .FirstOrDefault(None);
        if (hit == None && outRemove) Remove(index, destroyItem: true);
        else if (hit != None && hit != index && swap) Swap(index, hit);
        FlyInto(slots[index], slots[index].Handler.Object, slots[index].Home, fixPositionSpeed);
    }

    readonly record struct Slot(DragHandler Handler, Vector2 Home, SceneObject? Item = null, object? Data = null);
}
