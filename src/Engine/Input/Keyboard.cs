namespace Engine.Input;

/// <summary>The keys as they stand in this frame.</summary>
public static class Keyboard
{
    internal static readonly Buttons<Key> Keys = new();
    internal static readonly List<Key> Strokes = [];

    public static bool Shift => IsDown(Key.LeftShift) || IsDown(Key.RightShift);

    /// <summary>The key of shortcuts: control, or command.</summary>
    public static bool Control =>
        IsDown(Key.LeftControl) || IsDown(Key.RightControl) || IsDown(Key.LeftCommand) || IsDown(Key.RightCommand);

    public static bool IsDown(Key key) => Keys.Down.Contains(key);

    public static bool WasPressed(Key key) => Keys.Pressed.Contains(key);

    /// <summary>The large one or that of the keypad.</summary>
    public static bool WasEnterPressed => WasPressed(Key.Enter) || WasPressed(Key.KeypadEnter);

    /// <summary>Pressed, or repeated because it is held: for editing text.</summary>
    public static bool WasStruck(Key key) => Strokes.Contains(key);

    /// <summary>For shortcuts: goes by the letter on the key, where the other overload goes by its place.</summary>
    public static bool WasStruck(char letter) => Strokes.Count > 0 && WasStruck(KeyLayout.KeyOf(letter));

    /// <inheritdoc cref="WasStruck(char)"/>
    public static bool WasPressed(char letter) => Strokes.Count > 0 && WasPressed(KeyLayout.KeyOf(letter));
}
