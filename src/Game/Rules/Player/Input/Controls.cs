using Engine.Input;

namespace Thornveil;

/// <summary>What keys and mouse can say.</summary>
public enum GameAction
{
    Left, Right, Up, Down,

    /// <summary>Digs, or attacks where nothing can be dug; in build mode it places.</summary>
    Dig,

    /// <summary>Uses the furniture under the pointer, or else uses or places the selected item.</summary>
    Use,

    /// <summary>Uses the chosen one of the things nearby.</summary>
    UseNearby,

    /// <summary>Gets on the nearest saddled alpaca, or off it.</summary>
    Ride,

    NextItem, PreviousItem, ZoomIn, ZoomOut, DigMode, BuildMode, Bag, Settings,
    Crafting, Magic, Map, Quests, Chat,

    /// <summary>Takes what lies in that slot of the bag's first column.</summary>
    Slot1, Slot2, Slot3, Slot4, Slot5,
}

/// <summary>A key, a button, or a turn of the wheel: 1 away from the player, -1 towards him.</summary>
public readonly record struct Control(Key Key = Key.None, MouseButton? Button = null, int Wheel = 0, bool WithControlKey = false)
{
    /// <summary>A turn of the wheel is down for the one frame in which it comes.</summary>
    public bool IsDown => ControlKeyFits && this switch
    {
        { Wheel: not 0 } => WasPressed,
        { Button: { } button } => Mouse.IsDown(button),
        _ => !TextInput.IsActive && Keyboard.IsDown(Key),
    };

    public bool WasPressed => ControlKeyFits && this switch
    {
        { Wheel: not 0 } => MathF.Sign(Mouse.Wheel.Y) == Wheel,
        { Button: { } button } => Mouse.WasPressed(button),
        _ => !TextInput.IsActive && Keyboard.WasPressed(Key),
    };

    /// <summary>What the interface calls it.</summary>
    public string Label => (WithControlKey ? "Ctrl+" : "") + this switch
    {
        { Wheel: not 0 } => "滚轮",
        { Button: MouseButton.Left } => "左键",
        { Button: MouseButton.Right } => "右键",
        { Button: not null } => "中键",
        { Key: Key.Space } => "空格",
        { Key: Key.Enter } => "回车",
        { Key: Key.Escape } => "Esc",
        _ => KeyLayout.NameOf(Key).Replace("Digit", ""),
    };

    /// <summary>Ctrl silences a plain control only if it means something else with Ctrl: one can walk while zooming.</summary>
    bool ControlKeyFits =>
        WithControlKey ? Keyboard.Control : !Keyboard.Control || !Controls.IsBound(this with { WithControlKey = true });

    public void Feed(bool isDown)
    {
        if (WithControlKey) new Control(Key.LeftControl).Feed(isDown);
        switch (this, isDown)
        {
            case ({ Wheel: not 0 }, _): InputFeed.TurnWheel(new(0, isDown ? Wheel : 0)); break;
            case ({ Button: { } button }, true): InputFeed.Press(button); break;
            case ({ Button: { } button }, false): InputFeed.Release(button); break;
            case (_, true): InputFeed.Press(Key); break;
            case (_, false): InputFeed.Release(Key); break;
        }
    }
}

/// <summary>
/// Which control says what. A new action is a row here and a handler: in <see cref="PCInput"/> if it works the player, or in a
/// view that listens to <see cref="InputManager.ActionPressed"/>.
/// </summary>
public static class Controls
{
    public static readonly (GameAction Action, Control Control)[] Table =
    [
        (GameAction.Left, new(Key.A)),
        (GameAction.Right, new(Key.D)),
        (GameAction.Up, new(Key.W)),
        (GameAction.Up, new(Key.Space)),
        (GameAction.Down, new(Key.S)),
        (GameAction.Dig, new(Button: MouseButton.Left)),
        (GameAction.Use, new(Button: MouseButton.Right)),
        (GameAction.UseNearby, new(Key.E)),
        (GameAction.Ride, new(Key.R)),
        (GameAction.NextItem, new(Wheel: -1)),
        (GameAction.PreviousItem, new(Wheel: 1)),
        (GameAction.ZoomIn, new(Wheel: 1, WithControlKey: true)),
        (GameAction.ZoomOut, new(Wheel: -1, WithControlKey: true)),
        (GameAction.DigMode, new(Key.Q)),
        (GameAction.BuildMode, new(Key.B)),
        (GameAction.Bag, new(Key.Tab)),
        (GameAction.Settings, new(Key.Escape)),
        (GameAction.Crafting, new(Key.C)),
        (GameAction.Magic, new(Key.V)),
        (GameAction.Map, new(Key.M)),
        (GameAction.Quests, new(Key.J)),
        (GameAction.Chat, new(Key.Enter)),
        (GameAction.Chat, new(Key.KeypadEnter)),
        (GameAction.Slot1, new(Key.Digit1)),
        (GameAction.Slot2, new(Key.Digit2)),
        (GameAction.Slot3, new(Key.Digit3)),
        (GameAction.Slot4, new(Key.Digit4)),
        (GameAction.Slot5, new(Key.Digit5)),
    ];

    public static bool IsDown(this GameAction action) => action.Any(static control => control.IsDown);

    public static bool WasPressed(this GameAction action) => action.Any(static control => control.WasPressed);

    public static string Label(this GameAction action) => action.FirstControl().Label;

    /// <summary>For scripts: works the action's first control, as a hand would.</summary>
    public static void Press(this GameAction action) => action.FirstControl().Feed(isDown: true);

    public static void Release(this GameAction action) => action.FirstControl().Feed(isDown: false);

    internal static bool IsBound(Control control)
    {
        foreach (var row in Table)
            if (row.Control == control) return true;
        return false;
    }

    static Control FirstControl(this GameAction action) => Table.First(row => row.Action == action).Control;

    static bool Any(this GameAction action, Predicate<Control> test)
    {
        foreach (var row in Table)
            if (row.Action == action && test(row.Control)) return true;
        return false;
    }
}
