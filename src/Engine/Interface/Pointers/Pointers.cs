using Engine.Input;
using Engine.Scene;

namespace Engine.Interface;

/// <summary>Hands the fingers and the mouse to the nodes under them, first thing in every frame.</summary>
public static class Pointers
{
    static readonly (Key Key, Vector2 Direction)[] Arrows =
        [(Key.Left, -Vector2.UnitX), (Key.Right, Vector2.UnitX), (Key.Up, Vector2.UnitY), (Key.Down, -Vector2.UnitY)];

    static readonly Dictionary<int, Pointer> byFinger = [];
    static readonly List<SceneObject> hits = [];

    /// <summary>The node that takes the keys. A press anywhere else ends that.</summary>
    public static SceneObject? Selected
    {
        get => field.Alive() ? field : null;
        set
        {
            var before = Selected;
            if (before == value) return;
            field = value;
            Send<ISelectHandler>(before, static handler => handler.OnDeselect());
            Send<ISelectHandler>(value, static handler => handler.OnSelect());
        }
    }

    /// <summary>In this run. Shared, since the second tap of a double click may come with another finger id.</summary>
    internal static (SceneObject? Node, Vector2 Position, double Time, int Count)? LastPress { get; set; }

    /// <summary>The topmost node that catches a pointer at this screen point.</summary>
    public static SceneObject? NodeAt(Vector2 screenPoint) => Raycast(screenPoint) is [var top, ..] ? top : null;

    /// <summary>All nodes that catch a pointer at this screen point, topmost first.</summary>
    public static SceneObject[] NodesAt(Vector2 screenPoint) => [.. Raycast(screenPoint)];

    /// <summary>Offers an event to the nodes beneath this one, until one handles it.</summary>
    public static void PassOn<T>(SceneObject from, PointerEvent pointer, Action<T, PointerEvent> call)
        where T : class, IPointerHandler
    {
        var beneath = NodesAt(pointer.Position).SkipWhile(node => node != from).Skip(1);
        Send(beneath.Select(HandlerOf<T>).FirstOrDefault(node => node is not null && node != from), pointer, call);
    }

    /// <summary>The node itself, or the nearest one above, that handles this kind of event.</summary>
    public static SceneObject? HandlerOf<T>(SceneObject? node) where T : class, IPointerHandler
    {
        for (; node is not null; node = node.Parent)
            for (int i = 0; i < node.Behaviours.Count; i++)
                if (node.Behaviours[i] is T and Behaviour { IsRunning: true }) return node;
        return null;
    }

    internal static void Update()
    {
        for (int i = 0; i < Canvas.All.Count; i++) Canvas.All[i].LayOut();
        Send<ISelectHandler>(Selected, static handler => handler.OnUpdateSelected());
        foreach (var (key, direction) in Arrows)
            if (Keyboard.WasStruck(key))
                Send<IArrowKeyHandler, Vector2>(Selected, direction, static (handler, way) => handler.OnMove(way));

        foreach (var touch in Touches.All) Of(touch.FingerId).Follow(touch);
        var mouse = Of(Touches.MouseFinger);
        if (Touches.Find(Touches.MouseFinger) is null) mouse.Hover(Mouse.Position);
        if (Mouse.Wheel != Vector2.Zero) mouse.TurnWheel(Mouse.Wheel);
    }

    internal static void Forget(int fingerId) => byFinger.Remove(fingerId);

    internal static void Reset()
    {
        byFinger.Clear();
        LastPress = null;
    }

    internal static void Send<T>(SceneObject? node, Action<T> call) where T : class =>
        Send<T, Action<T>>(node, call, static (handler, call) => call(handler));

    /// <summary>To every running handler of the node. A handler may add, remove and destroy whatever it likes.</summary>
    internal static void Send<T, TEvent>(SceneObject? node, TEvent what, Action<T, TEvent> call) where T : class
    {
        for (int i = 0; node.Alive() && i < node.Behaviours.Count; i++)
        {
            if (node.Behaviours[i] is not (T handler and Behaviour { IsRunning: true })) continue;
            try { call(handler, what); }
            catch (Exception e) when (Log.Survives(e, handler)) { }
        }
    }

    static Pointer Of(int fingerId) => byFinger.TryGetValue(fingerId, out var known) ? known : byFinger[fingerId] = new(fingerId);

    static List<SceneObject> Raycast(Vector2 screenPoint)
    {
        hits.Clear();
        for (int i = Canvas.All.Count - 1; i >= 0; i--) Canvas.All[i].Raycast(screenPoint, hits);
        return hits;
    }
}
