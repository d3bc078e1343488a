using Engine.Graphics;
using Engine.Input;
using Engine.Scene;
using Engine.Time;
using static Engine.Interface.Pointers;

namespace Engine.Interface;

/// <summary>The story of one finger: what it is over, what it pressed, what it drags.</summary>
sealed class Pointer(int id)
{
    /// <summary>In pixels of an ordinary screen.</summary>
    const float DragThreshold = 10;
    const double DoubleClickSeconds = 0.3;

    readonly PointerEvent state = new(id);
    readonly List<SceneObject> entered = [];
    SceneObject? pressed, clickable, draggable;

    public void Follow(Touch touch)
    {
        Hover(touch.Position);
        if (touch.Phase == TouchStage.Began) Press();
        else if (touch.Delta != Vector2.Zero) Drag();
        if (!touch.IsOver) return;

        Release(mayClick: !state.IsCanceled);
        if (id == Touches.MouseFinger) return;
        Enter(null);
        Forget(id);
    }

    public void Hover(Vector2 position)
    {
        state.Position = position;
        Enter(NodeAt(position));
    }

    public void TurnWheel(Vector2 notches)
    {
        state.Wheel = notches;
        Tell<IWheelHandler>(HandlerOf<IWheelHandler>(state.Over), static (handler, state) => handler.OnWheel(state));
    }

    void Enter(SceneObject? node)
    {
        if (node == state.Over) return;
        state.Over = node;
        foreach (var left in entered)
            if (node?.IsWithin(left) != true) Tell<IHoverHandler>(left, static (handler, state) => handler.OnPointerExit(state));
        for (var reached = node; reached is not null && !entered.Contains(reached); reached = reached.Parent)
            Tell<IHoverHandler>(reached, static (handler, state) => handler.OnPointerEnter(state));

        entered.Clear();
        for (; node is not null; node = node.Parent) entered.Add(node);
    }

    static bool IsNear(Vector2 one, Vector2 other) =>
        Vector2.Distance(one, other) < DragThreshold * Screen.Dpi / Screen.OrdinaryDpi;

    /// <summary>See <see cref="Page"/>.</summary>
    bool IsMeantForThePageBefore() =>
        LastPress is { } last
        && IsNear(state.Position, last.Position)
        && state.Over?.GetInParents<Page>()?.HasComeWithinDoubleClick(last.Time) == true;

    void Press()
    {
        state.PressPosition = state.Position;
        state.IsDragging = false;
        if (IsMeantForThePageBefore()) return;

        clickable = HandlerOf<IClickHandler>(state.Over);
        draggable = HandlerOf<IDragHandler>(state.Over);
        pressed = HandlerOf<IPressHandler>(state.Over) ?? clickable;

        bool isRepeat = LastPress is { Node: { } before, Time: var time }
            && before == pressed && Clock.UnscaledElapsed - time < DoubleClickSeconds;
        state.ClickCount = isRepeat ? LastPress!.Value.Count + 1 : 1;
        LastPress = (pressed, state.Position, Clock.UnscaledElapsed, state.ClickCount);

        Selected = HandlerOf<ISelectHandler>(state.Over);
        Tell<IPressHandler>(pressed, static (handler, state) => handler.OnPointerDown(state));
        Tell<IDragHandler>(draggable, static (handler, state) => handler.OnGrab(state));
    }

    void Drag()
    {
        if (draggable is null) return;
        if (!state.IsDragging)
        {
            if (IsNear(state.Position, state.PressPosition)) return;
            state.IsDragging = true;
            Tell<IDragHandler>(draggable, static (handler, state) => handler.OnBeginDrag(state));
            if (pressed != draggable) LetGo(mayClick: false);
        }
        Tell<IDragHandler>(draggable, static (handler, state) => handler.OnDrag(state));
    }

    void Release(bool mayClick)
    {
        LetGo(mayClick);
        if (state.IsDragging) Tell<IDragHandler>(draggable, static (handler, state) => handler.OnEndDrag(state));
        draggable = null;
        state.IsDragging = false;
    }

    void LetGo(bool mayClick)
    {
        mayClick &= clickable == HandlerOf<IClickHandler>(state.Over);
        Tell<IPressHandler>(pressed, static (handler, state) => handler.OnPointerUp(state));
        if (mayClick) Tell<IClickHandler>(clickable, static (handler, state) => handler.OnPointerClick(state));
        pressed = clickable = null;
    }

    void Tell<T>(SceneObject? node, Action<T, PointerEvent> call) where T : class => Send(node, state, call);
}
