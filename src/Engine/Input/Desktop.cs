using Engine.Graphics;
using static SDL.SDL3;

namespace Engine.Input;

/// <summary>What the game shares with other programs. Without a window nothing leaves the game.</summary>
public static class Desktop
{
    public static string Clipboard
    {
        get => Device.IsReady ? SDL_GetClipboardText() ?? "" : field;
        set
        {
            field = value;
            if (Device.IsReady) SDL_SetClipboardText(value);
        }
    } = "";

    /// <summary>
    /// Shows a page in the browser. False for anything but an http or https address, which could start programs.
    /// </summary>
    public static bool OpenWebAddress(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme is not ("http" or "https")) return false;
        return !Device.IsReady || SDL_OpenURL(uri.AbsoluteUri);
    }
}
