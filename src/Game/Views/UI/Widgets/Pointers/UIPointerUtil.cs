using Engine.Graphics;
using Engine.Input;
using Engine.Interface;
using Engine.Scene;
using Engine.Time;

namespace Thornveil;

/// <summary>
/// Callbacks for a node that can be clicked, held and dragged. A press that has wandered off is neither a click nor a
/// long press. Places are screen pixels.
/// </summary>
public class UIPointerUtil : Behaviour, IHoverHandler, IPressHandler, IClickHandler, IDragHandler
{
    public const float LONG_PRESS_INTERVAL = 0.4f;

    /// <summary>In 160ths of an inch.</summary>
    const float TAP_SLOP_DP = 10;

    public Action<PointerEvent>? onPointerClick, onPointerDown, onPointerUp, onPointerEnter, onPointerExit;
    public Action<PointerEvent>? onBeginDrag, onDrag, onEndDrag;
    public Action<PointerEvent, SceneObject>? onPointerDownDetail;

    /// <summary>Every frame while a pointer is over it.</summary>
    public Action<Vector2>? onPointerStay;

    /// <summary>Every frame while it is pressed or dragged.</summary>
    public Action<Vector2>? onKeepPress;

    /// <summary>Once a press.</summary>
    public Action<Vector2>? onFirstLongPress;

    /// <summary>The mouse's long press: it has rested on the node. Once until it leaves.</summary>
    public Action<Vector2>? onRest;

    /// <summary>Every event also goes to the next node beneath that wants it.</summary>
    public bool passEvent;

    int fingerId;
    bool isPointerStay, isPointDown, isDrag;
    Vector2 pressPosition;

    /// <summary>Seconds until each is due; infinite once it has been reported.</summary>
    float longPressTimer, restTimer;

    public bool HasMovedBeyondSlop { get; private set; }

    Vector2 PointerPosition => Touches.Find(fingerId)?.Position ?? Mouse.Position;

    public static UIPointerUtil Get(SceneObject go) => go.GetOrAdd<UIPointerUtil>();

    public static void Remove(SceneObject go) => go.Get<UIPointerUtil>()?.Destroy();

    public static float GetTapSlopPixels() => Math.Clamp(Screen.Dpi / 160 * TAP_SLOP_DP, 16, 48);

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        fingerId = pointer.PointerId;
        pressPosition = pointer.Position;
        isPointDown = true;
        HasMovedBeyondSlop = false;
        // This frame's time had passed before the press, and a slow one would turn each click into a long press.
        longPressTimer = LONG_PRESS_INTERVAL + Clock.UnscaledDelta;
        restTimer = float.PositiveInfinity;
        onPointerDown?.Invoke(pointer);
        onPointerDownDetail?.Invoke(pointer, Object);
        PassEvent<IPressHandler>(pointer, static (next, pointer) => next.OnPointerDown(pointer));
    }

    public virtual void OnPointerUp(PointerEvent pointer)
    {
        isPointDown = false;
        onPointerUp?.Invoke(pointer);
        PassEvent<IPressHandler>(pointer, static (next, pointer) => next.OnPointerUp(pointer));
    }

    public void OnPointerClick(PointerEvent pointer)
    {
        NoteMove(pointer.Position);
        if (HasMovedBeyondSlop) return;
        onPointerClick?.Invoke(pointer);
        PassEvent<IClickHandler>(pointer, static (next, pointer) => next.OnPointerClick(pointer));
    }

    public void OnPointerEnter(PointerEvent pointer)
    {
        isPointerStay = true;
        restTimer = LONG_PRESS_INTERVAL;
        onPointerEnter?.Invoke(pointer);
        PassEvent<IHoverHandler>(pointer, static (next, pointer) => next.OnPointerEnter(pointer));
    }

    public void OnPointerExit(PointerEvent pointer)
    {
        isPointerStay = false;
        if (!isDrag && pointer.PointerId == fingerId) isPointDown = false;
        onPointerExit?.Invoke(pointer);
        PassEvent<IHoverHandler>(pointer, static (next, pointer) => next.OnPointerExit(pointer));
    }

    public virtual void OnBeginDrag(PointerEvent pointer)
    {
        isDrag = true;
        onBeginDrag?.Invoke(pointer);
        PassEvent<IDragHandler>(pointer, static (next, pointer) => next.OnBeginDrag(pointer));
    }

    public void OnDrag(PointerEvent pointer)
    {
        NoteMove(pointer.Position);
        onDrag?.Invoke(pointer);
        PassEvent<IDragHandler>(pointer, static (next, pointer) => next.OnDrag(pointer));
    }

    public virtual void OnEndDrag(PointerEvent pointer)
    {
        isDrag = false;
        onEndDrag?.Invoke(pointer);
        PassEvent<IDragHandler>(pointer, static (next, pointer) => next.OnEndDrag(pointer));
    }

    protected override void OnUpdate()
    {
        if (isPointerStay)
        {
            onPointerStay?.Invoke(PointerPosition);
            bool isMouseAtRest = !Touches.AreInUse && Touches.All.IsEmpty;
            if (isMouseAtRest && CountDown(ref restTimer)) onRest?.Invoke(Mouse.Position);
        }
        if (!isPointDown && !isDrag) return;
        var position = PointerPosition;
        NoteMove(position);
        bool isStill = !HasMovedBeyondSlop;
        onKeepPress?.Invoke(position);
        if (isStill && CountDown(ref longPressTimer)) onFirstLongPress?.Invoke(position);
    }

    // A node that is hidden under the finger never hears of the release.
    protected override void OnDisable() => isPointerStay = isPointDown = isDrag = false;

    /// <summary>True once, in the frame in which the timer runs out.</summary>
    static bool CountDown(ref float timer)
    {
        timer -= Clock.UnscaledDelta;
        if (timer > 0) return false;
        timer = float.PositiveInfinity;
        return true;
    }

    void NoteMove(Vector2 position)
    {
        if (Vector2.Distance(position, pressPosition) >= GetTapSlopPixels()) HasMovedBeyondSlop = true;
    }

    void PassEvent<T>(PointerEvent pointer, Action<T, PointerEvent> call) where T : class, IPointerHandler
    {
        if (passEvent) Pointers.PassOn(Object, pointer, call);
    }
}
