using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>Puts its node under the pointer that drags it.</summary>
public sealed class UIDragUtil : Behaviour, IDragHandler
{
    /// <summary>Lifts it above the whole canvas meanwhile.</summary>
    public bool overlay;

    public Action<PointerEvent>? onBeginDrag, onDrag, onEndDrag;

    SceneObject? home;

    Canvas Canvas => Object.GetInParents<Canvas>()!;

    public static UIDragUtil Get(SceneObject go, bool overlay = false)
    {
        var drag = go.GetOrAdd<UIDragUtil>();
        drag.overlay = overlay;
        return drag;
    }

    public void OnBeginDrag(PointerEvent pointer)
    {
        home = Object.Parent;
        if (overlay) Object.SetParent(Canvas.Object, keepWorld: true);
        onBeginDrag?.Invoke(pointer);
    }

    public void OnDrag(PointerEvent pointer)
    {
        Object.Position = new(Canvas.ScreenToWorld(pointer.Position), Object.Position.Z);
        onDrag?.Invoke(pointer);
    }

    public void OnEndDrag(PointerEvent pointer)
    {
        Object.SetParent(home, keepWorld: true);
        onEndDrag?.Invoke(pointer);
    }
}
