using Engine.Interface;
using Engine.Scene;

namespace Vesk.Utils.Components;

/// <summary>Lets a node, or a copy of it, be dragged within an area.</summary>
public sealed class DragHandler : Behaviour, IDragHandler, IClickHandler
{
    public Delegates.D_GO? onClick;

    /// <summary>With the target, the world position of what is dragged, and <see cref="data"/>.</summary>
    public Delegates.D_GOV3Obj? onBeginDrag, onDrag, onEndDrag;

    /// <summary>The same, with the position in the space of the target's parent.</summary>
    public Delegates.D_GOV3Obj? onBeginDragLocal, onDragLocal, onEndDragLocal;

    public bool dragEnabled = true, clickEnabled = true;
    public LayoutBox? area;

    /// <summary>Only the target's pivot has to stay in the area.</summary>
    public bool targetOutAreaEnable;

    /// <summary>Its own node unless set.</summary>
    public SceneObject? target;

    public bool copy;
    public bool revertOnEndDrag = true;
    public object? data;

    SceneObject? dragged;
    Vector3 start;
    Vector2 offsetOnDragStart;

    SceneObject Target => target ?? Object;
    Canvas Canvas => Object.GetInParents<Canvas>()!;

    public void OnBeginDrag(PointerEvent pointer)
    {
        if (!dragEnabled || dragged is not null) return;
        start = Target.Position;
        dragged = copy ? Target.Instantiate(Target.Parent) : Target;
        if (copy) dragged.SetParent(Canvas.Object, keepWorld: true);
        offsetOnDragStart = Canvas.ScreenToWorld(pointer.Position) - start.AsVector2();
        Tell(onBeginDrag, onBeginDragLocal, start);
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (dragged is null) return;
        var position = new Vector3(WithinArea(Canvas.ScreenToWorld(pointer.Position) - offsetOnDragStart), start.Z);
        if (position == dragged.Position) return;
        dragged.Position = position;
        Tell(onDrag, onDragLocal, position);
    }

    public void OnEndDrag(PointerEvent pointer)
    {
        if (dragged is null) return;
        var end = pointer.IsCanceled ? start : dragged.Position;
        LetGo();
        Tell(onEndDrag, onEndDragLocal, end);
    }

    public void OnPointerClick(PointerEvent pointer)
    {
        if (clickEnabled && dragged is null) onClick?.Invoke(Object);
    }

    protected override void OnDisable() => LetGo();

    void LetGo()
    {
        if (dragged != Target) dragged?.Destroy();
        else if (revertOnEndDrag) Target.Position = start;
        dragged = null;
    }

    /// <summary>In an area that is too small, the upper right corner wins.</summary>
    Vector2 WithinArea(Vector2 position)
    {
        if (area is null) return position;
        var range = area.Rect.Bounds(area.Object.LocalToWorld);
        var extent = targetOutAreaEnable ? default : Target.Box().Rect;
        var least = range.Min - extent.Min * Target.Scale;
        var most = range.Max - extent.Max * Target.Scale;
        return Vector2.Min(most, Vector2.Max(least, position));
    }

    void Tell(Delegates.D_GOV3Obj? inWorld, Delegates.D_GOV3Obj? inParent, Vector3 position)
    {
        inWorld?.Invoke(Target, position, data);
        inParent?.Invoke(Target, new(Target.Parent!.ToLocal(position.AsVector2()), 0), data);
    }
}
