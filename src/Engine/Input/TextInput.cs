namespace Engine.Input;

/// <summary>Typing, with the help of the system's input method where a language needs one.</summary>
public static class TextInput
{
    /// <summary>What was finished in this frame.</summary>
    public static string Typed { get; internal set; } = "";

    /// <summary>What is being composed and is not text yet: the syllables of a Chinese word. Shown at the caret.</summary>
    public static string Composition { get; internal set; } = "";

    /// <summary>Something is being written that is not text yet, even if only the input method shows it.</summary>
    public static bool IsComposing => Composition != "" || HasKeptKey;

    /// <summary>The last key has not come back from the input method.</summary>
    internal static bool HasKeptKey { get; set; }

    /// <summary>Where the caret stands, in screen pixels, while a field takes text; the candidates appear beside it.</summary>
    public static Rect? Caret { get; private set; }

    /// <summary>While this holds, keys are letters, not commands.</summary>
    public static bool IsActive => Caret is not null;

    /// <summary>As the frame began. The Enter or Escape that ends a text is not a command either.</summary>
    public static bool WasActive { get; internal set; }

    /// <summary>Call again whenever the caret moves.</summary>
    public static void Begin(Rect caret) => Caret = caret;

    public static void End()
    {
        Caret = null;
        Composition = "";
        HasKeptKey = false;
    }
}
