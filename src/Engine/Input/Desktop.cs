using static SDL.SDL3;

namespace Engine.Input;

/// <summary>What the game shares with other programs. Without a window nothing leaves the game.</summary>
public static class Desktop
{
    internal static bool HasWindow { get; set; }

    public static string Clipboard
    {
        get => HasWindow ? SDL_GetClipboardText() ?? "" : field;
        set
        {
            field = value;
            if (HasWindow) SDL_SetClipboardText(value);
        }
    } = "";

    /// <summary>
    /// Shows a page in the browser. False for anything but an http or https address, which could start programs.
    /// </summary>
    public static bool OpenWebAddress(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme is not ("http" or "https")) return false;
        return !HasWindow || SDL_OpenURL(uri.AbsoluteUri);
    }
}
