using SDL;
using static SDL.SDL3;

namespace Engine.Hosting;

// How large the first window opens when nobody has asked for a size.
public sealed unsafe partial class Window
{
    /// <summary>No desktop's title bar is taller, in its own units. The real one is known only once the window is open.</summary>
    const float TitleBar = 40;

    /// <summary>
    /// Windows and X11 count a window in pixels, so it grows with the desktop's scale like everything else there. On a small
    /// screen it is as large as fits, in the same shape.
    /// </summary>
    internal static (int Width, int Height) Fit(int width, int height, float scale, Vector2 room)
    {
        room.Y -= TitleBar * scale;
        float factor = MathF.Min(scale, MathF.Min(room.X / width, room.Y / height));
        return ((int)(width * factor), (int)(height * factor));
    }

    /// <summary>
    /// Other systems see to it that the title bar can be reached. On Windows the picture alone would be centred, with
    /// the title bar above the edge or behind the taskbar.
    /// </summary>
    void CenterWithTitleBar()
    {
        int top, left, bottom, right, width, height;
        SDL_Rect usable;
        if (!OperatingSystem.IsWindows() || !SDL_GetWindowBordersSize(handle, &top, &left, &bottom, &right)) return;
        if (!SDL_GetDisplayUsableBounds(SDL_GetDisplayForWindow(handle), &usable)) return;
        SDL_GetWindowSize(handle, &width, &height);
        SDL_SetWindowPosition(handle,
            usable.x + left + (usable.w - left - width - right) / 2, usable.y + top + (usable.h - top - height - bottom) / 2);
    }

    static (int Width, int Height) FitToDisplay(int width, int height)
    {
        SDL_Rect usable;
        var display = SDL_GetPrimaryDisplay();
        return SDL_GetDisplayUsableBounds(display, &usable)
            ? Fit(width, height, SDL_GetDisplayContentScale(display), new(usable.w, usable.h))
            : (width, height);
    }
}
