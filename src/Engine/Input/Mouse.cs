namespace Engine.Input;

public enum MouseButton { Left = 1, Middle, Right }

/// <summary>The mouse in this frame. Its left button is also a finger: see <see cref="Touches"/>.</summary>
public static class Mouse
{
    internal static readonly Buttons<MouseButton> Buttons = new();

    /// <summary>Screen pixels from the lower left corner.</summary>
    public static Vector2 Position { get; internal set; }

    /// <summary>Notches turned in this frame; y is positive away from the player.</summary>
    public static Vector2 Wheel { get; internal set; }

    /// <summary>The window lost the focus in this frame: what was held is up, but the player did not let go of it.</summary>
    public static bool WasTakenAway { get; internal set; }

    public static bool IsDown(MouseButton button) => Buttons.Down.Contains(button);

    public static bool WasPressed(MouseButton button) => Buttons.Pressed.Contains(button);
}
