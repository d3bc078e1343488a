using Engine.Interface;
using Engine.Scene;
using Engine.Time;

namespace Vesk.Utils.Components;

/// <summary>Turns what pointers do to a node into callbacks, among them a long press that repeats ever faster.</summary>
public sealed class EventTriggerListener : Behaviour, IHoverHandler, IPressHandler, IClickHandler, ISelectHandler
{
    public const int NoLimit = -1;

    public delegate void VoidDelegate(SceneObject go);
    public delegate void BoolDelegate(SceneObject go, bool state);

    public VoidDelegate? onClick, onDoubleClick, onDown, onEnter, onExit, onUp, onSelect, onUpdateSelect;

    /// <summary>True on the press, false on the release.</summary>
    public BoolDelegate? onPress;

    /// <summary>True on every repeat, false on the release.</summary>
    public BoolDelegate? onLongPress;

    public float longPressInterval = 0.4f;

    /// <summary>The share by which each interval is shorter than the one before.</summary>
    public float longPressIntervalAcc = 0.12f;

    public int longPressTriggerTimesMax = NoLimit;

    /// <summary>Null while no long press is being timed.</summary>
    (float Waited, float Interval, int Repeats)? held;

    public static EventTriggerListener Get(SceneObject go) => go.GetOrAdd<EventTriggerListener>();

    public void OnPointerEnter(PointerEvent pointer) => onEnter?.Invoke(Object);
    public void OnPointerExit(PointerEvent pointer) => onExit?.Invoke(Object);
    public void OnSelect() => onSelect?.Invoke(Object);
    public void OnUpdateSelected() => onUpdateSelect?.Invoke(Object);

    public void OnPointerDown(PointerEvent pointer)
    {
        onDown?.Invoke(Object);
        onPress?.Invoke(Object, true);
        if (onLongPress is not null) held = (0, longPressInterval, 0);
    }

    public void OnPointerUp(PointerEvent pointer)
    {
        held = null;
        onUp?.Invoke(Object);
        onPress?.Invoke(Object, false);
        onLongPress?.Invoke(Object, false);
    }

    public void OnPointerClick(PointerEvent pointer)
    {
        onClick?.Invoke(Object);
        if (pointer.ClickCount == 2) onDoubleClick?.Invoke(Object);
    }

    protected override void OnUpdate()
    {
        if (held is not (var waited, var interval, var repeats)) return;
        waited += Clock.Delta;
        held = (waited, interval, repeats);
        if (waited <= interval) return;

        bool isLast = longPressTriggerTimesMax != NoLimit && repeats + 1 >= longPressTriggerTimesMax;
        held = isLast ? null : (waited - interval, interval * (1 - longPressIntervalAcc), repeats + 1);
        onLongPress?.Invoke(Object, true);
    }

    // A node that is hidden under the finger never hears of the release, and would go on repeating when it comes back.
    protected override void OnDisable() => held = null;
}

/// <summary>Turns the dragging of a node into callbacks.</summary>
public sealed class DragEventTriggerListener : Behaviour, IDragHandler, IArrowKeyHandler
{
    public Action<SceneObject, PointerEvent>? onBeginDrag, onDrag, onEndDrag;
    public Action<SceneObject, Vector2>? onMove;

    public static DragEventTriggerListener Get(SceneObject go) => go.GetOrAdd<DragEventTriggerListener>();

    public void OnBeginDrag(PointerEvent pointer) => onBeginDrag?.Invoke(Object, pointer);
    public void OnDrag(PointerEvent pointer) => onDrag?.Invoke(Object, pointer);
    public void OnEndDrag(PointerEvent pointer) => onEndDrag?.Invoke(Object, pointer);
    public void OnMove(Vector2 direction) => onMove?.Invoke(Object, direction);
}
