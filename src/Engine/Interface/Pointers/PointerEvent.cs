using Engine.Input;
using Engine.Scene;

namespace Engine.Interface;

/// <summary>One finger, or the mouse, while it is over the interface. Positions are screen pixels; do not keep it.</summary>
public sealed class PointerEvent(int pointerId)
{
    /// <summary>The finger's id; the mouse is 0.</summary>
    public int PointerId => pointerId;

    public Vector2 Position { get; internal set; }
    public Vector2 PressPosition { get; internal set; }

    /// <summary>Notches of the wheel, y positive away from the player.</summary>
    public Vector2 Wheel { get; internal set; }

    /// <summary>2 for the second of two quick presses on one node.</summary>
    public int ClickCount { get; internal set; }

    public bool IsDragging { get; internal set; }

    /// <summary>
    /// The finger was not lifted but taken away, by the system or with the window's focus. What it held goes back to where it
    /// was, and nothing happens.
    /// </summary>
    public bool IsCanceled => Touches.Find(PointerId)?.Phase == TouchStage.Canceled;

    /// <summary>The topmost node that catches it now.</summary>
    public SceneObject? Over { get; internal set; }
}

// An event goes to the topmost node under the pointer, or to the nearest one above that handles its kind.
// On a release the order is: up, click, end of drag.

public interface IPointerHandler;

/// <summary>Every node from the one under the pointer up to the root is entered and left.</summary>
public interface IHoverHandler : IPointerHandler
{
    void OnPointerEnter(PointerEvent pointer);
    void OnPointerExit(PointerEvent pointer);
}

/// <summary>Whoever got the down gets the up: on release, or earlier when a drag of another node takes over.</summary>
public interface IPressHandler : IPointerHandler
{
    void OnPointerDown(PointerEvent pointer);
    void OnPointerUp(PointerEvent pointer);
}

public interface IClickHandler : IPointerHandler
{
    void OnPointerClick(PointerEvent pointer);
}

public interface IDragHandler : IPointerHandler
{
    /// <summary>A press that may become a drag of this node.</summary>
    void OnGrab(PointerEvent pointer) { }

    void OnBeginDrag(PointerEvent pointer) { }
    void OnDrag(PointerEvent pointer);
    void OnEndDrag(PointerEvent pointer) { }
}

public interface IWheelHandler : IPointerHandler
{
    void OnWheel(PointerEvent pointer);
}

/// <summary>See <see cref="Pointers.Selected"/>.</summary>
public interface ISelectHandler : IPointerHandler
{
    void OnSelect() { }
    void OnDeselect() { }

    /// <summary>Every frame while it is selected.</summary>
    void OnUpdateSelected() { }
}

/// <summary>The arrow keys, while the node is selected.</summary>
public interface IArrowKeyHandler
{
    void OnMove(Vector2 direction);
}
