namespace Engine.Input;

/// <summary>
/// Where input comes in, from the window and from scripts alike. It shows in <see cref="Keyboard"/>, <see cref="Mouse"/>,
/// <see cref="Touches"/> and <see cref="TextInput"/> from the next frame on, in the order in which it came.
/// </summary>
public static class InputFeed
{
    enum Kind { KeyDown, KeyUp, MouseMove, MouseDown, MouseUp, Wheel, Finger, Text, Composition, OfferedKey, LetGo }

    readonly record struct Event(Kind Kind, int Which = 0, Vector2 Point = default, TouchStage Phase = default, string Text = "");

    static readonly Queue<Event> waiting = [];

    /// <summary>Pressing a key that is down already repeats it.</summary>
    public static void Press(Key key) => waiting.Enqueue(new(Kind.KeyDown, (int)key));

    public static void Release(Key key) => waiting.Enqueue(new(Kind.KeyUp, (int)key));

    public static void MoveMouse(Vector2 position) => waiting.Enqueue(new(Kind.MouseMove, Point: position));

    public static void Press(MouseButton button) => waiting.Enqueue(new(Kind.MouseDown, (int)button));

    public static void Release(MouseButton button) => waiting.Enqueue(new(Kind.MouseUp, (int)button));

    public static void TurnWheel(Vector2 notches) => waiting.Enqueue(new(Kind.Wheel, Point: notches));

    public static void Finger(int fingerId, Vector2 position, TouchStage phase) =>
        waiting.Enqueue(new(Kind.Finger, fingerId, position, phase));

    public static void Type(string text) => waiting.Enqueue(new(Kind.Text, Text: text));

    public static void Compose(string text) => waiting.Enqueue(new(Kind.Composition, Text: text));

    /// <summary>A key goes to the input method first. Unless that keeps it, it comes back as a press or as text.</summary>
    public static void OfferKeyToInputMethod() => waiting.Enqueue(new(Kind.OfferedKey));

    /// <summary>The window lost the focus and will not hear of what is released meanwhile.</summary>
    public static void LetGoOfEverything() => waiting.Enqueue(new(Kind.LetGo));

    /// <summary>The first step of a frame.</summary>
    internal static void BeginFrame()
    {
        Keyboard.Keys.BeginFrame();
        Keyboard.Strokes.Clear();
        Mouse.Buttons.BeginFrame();
        Mouse.Wheel = default;
        Mouse.WasTakenAway = false;
        Touches.BeginFrame();
        TextInput.Typed = "";
        TextInput.WasActive = TextInput.IsActive;
        while (waiting.TryPeek(out var next) && TryApply(next)) waiting.Dequeue();
    }

    internal static void Reset()
    {
        waiting.Clear();
        LetGo();
        BeginFrame();
        TextInput.End();
        KeyLayout.Reset();
        Mouse.Position = default;
        Touches.AreInUse = false;
    }

    /// <summary>False when the event must wait a frame, so that the quickest tap is seen down, and with its modifiers.</summary>
    static bool TryApply(Event next)
    {
        if (next.Kind == Kind.Finger) Touches.AreInUse = true;
        else if (next.Kind is Kind.MouseDown or Kind.Wheel || (next.Kind == Kind.KeyDown && !TextInput.IsActive))
            Touches.AreInUse = false;

        switch (next.Kind)
        {
            case Kind.KeyDown:
                TextInput.HasKeptKey = false;
                // Repetitions that come faster than frames are dropped; queued, they would hold up the key's release.
                if (Keyboard.WasStruck((Key)next.Which)) break;
                if (TextInput.Typed != "") return false;
                Keyboard.Keys.Set((Key)next.Which, isDown: true);
                Keyboard.Strokes.Add((Key)next.Which);
                break;
            case Kind.KeyUp:
                if (Keyboard.Strokes.Count > 0) return false;
                Keyboard.Keys.Set((Key)next.Which, isDown: false);
                break;
            case Kind.MouseMove:
                if (!Touches.TryApply(Touches.MouseFinger, next.Point, TouchStage.Moved)) return false;
                Mouse.Position = next.Point;
                break;
            case Kind.MouseDown or Kind.MouseUp:
                var button = (MouseButton)next.Which;
                var isDown = next.Kind == Kind.MouseDown;
                if (!isDown && Mouse.WasPressed(button)) return false;
                var phase = isDown ? TouchStage.Began : TouchStage.Ended;
                if (button == MouseButton.Left && !Touches.TryApply(Touches.MouseFinger, Mouse.Position, phase)) return false;
                Mouse.Buttons.Set(button, isDown);
                break;
            case Kind.Finger: return Touches.TryApply(next.Which, next.Point, next.Phase);
            case Kind.Wheel: Mouse.Wheel += next.Point; break;
            case Kind.Text:
                TextInput.Typed += next.Text;
                TextInput.Composition = "";
                TextInput.HasKeptKey = false;
                break;
            case Kind.Composition: TextInput.Composition = next.Text; break;
            case Kind.OfferedKey: TextInput.HasKeptKey = TextInput.IsActive; break;
            case Kind.LetGo: LetGo(); break;
        }
        return true;
    }

    static void LetGo()
    {
        Keyboard.Keys.ReleaseAll();
        Mouse.Buttons.ReleaseAll();
        Mouse.WasTakenAway = true;
        Touches.CancelAll();
    }
}
