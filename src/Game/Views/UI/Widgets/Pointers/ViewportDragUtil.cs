using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>Hands the drags of a node that has drag handlers of its own on to the scroll rect above it.</summary>
public sealed class ViewportDragUtil : Behaviour, IDragHandler
{
    ScrollRect? ScrollRect => Object.Parent?.GetInParents<ScrollRect>();

    public void OnGrab(PointerEvent pointer) => ScrollRect?.OnGrab(pointer);
    public void OnBeginDrag(PointerEvent pointer) => ScrollRect?.OnBeginDrag(pointer);
    public void OnDrag(PointerEvent pointer) => ScrollRect?.OnDrag(pointer);
    public void OnEndDrag(PointerEvent pointer) => ScrollRect?.OnEndDrag(pointer);
}
