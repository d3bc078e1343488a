using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>Callbacks for a node that can be both clicked and dragged. A press that has become a drag is no click.</summary>
public sealed class UIPointerUtil : Behaviour, IClickHandler, IDragHandler
{
    public Action<PointerEvent>? onPointerClick, onBeginDrag, onDrag, onEndDrag;

    public static UIPointerUtil Get(SceneObject go) => go.GetOrAdd<UIPointerUtil>();

    public void OnPointerClick(PointerEvent pointer)
    {
        if (!pointer.IsDragging) onPointerClick?.Invoke(pointer);
    }

    public void OnBeginDrag(PointerEvent pointer) => onBeginDrag?.Invoke(pointer);
    public void OnDrag(PointerEvent pointer) => onDrag?.Invoke(pointer);
    public void OnEndDrag(PointerEvent pointer) => onEndDrag?.Invoke(pointer);
}
