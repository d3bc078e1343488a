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

    NextItem, PreviousItem, ZoomIn, ZoomOut, DigMode, BuildMode, Bag, Settings,
}

/// <summary>A key, a button, or a turn of the wheel: 1 away from the player, -1 towards him.</summary>
public readonly record struct Control(Key Key = Key.None, MouseButton? Button = null, int Wheel = 0, bool WithControlKey = false)
{
    public bool IsDown => Button is { } button ? Mouse.IsDown(button) : !TextInput.IsActive && Keyboard.IsDown(Key);

    public bool WasPressed =>
        Wheel != 0 ? MathF.Sign(Mouse.Wheel.Y) == Wheel && Keyboard.Control == WithControlKey
        : Button is { } button ? Mouse.WasPressed(button)
        : !TextInput.IsActive && Keyboard.WasPressed(Key);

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

/// <summary>Which control says what. <see cref="PCInput"/> passes it on to the <see cref="InputManager"/>.</summary>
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
        (GameAction.NextItem, new(Wheel: -1)),
        (GameAction.PreviousItem, new(Wheel: 1)),
        (GameAction.ZoomIn, new(Wheel: 1, WithControlKey: true)),
        (GameAction.ZoomOut, new(Wheel: -1, WithControlKey: true)),
        (GameAction.DigMode, new(Key.Q)),
        (GameAction.BuildMode, new(Key.B)),
        (GameAction.Bag, new(Key.Tab)),
        (GameAction.Settings, new(Key.Escape)),
    ];

    public static bool IsDown(this GameAction action) => action.Any(static control => control.IsDown);

    public static bool WasPressed(this GameAction action) => action.Any(static control => control.WasPressed);

    /// <summary>For scripts: works the action's first control, as a hand would.</summary>
    public static void Press(this GameAction action) => Table.First(row => row.Action == action).Control.Feed(isDown: true);

    public static void Release(this GameAction action) => Table.First(row => row.Action == action).Control.Feed(isDown: false);

    static bool Any(this GameAction action, Predicate<Control> test)
    {
        foreach (var row in Table)
            if (row.Action == action && test(row.Control)) return true;
        return false;
    }
}
