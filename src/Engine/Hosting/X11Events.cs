using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Input;
using SDL;
using static SDL.SDL3;

namespace Engine.Hosting;

/// <summary>
/// What X11 says, before SDL hears of it. An input method may show the syllables in a window of its own, and tell the game
/// nothing until the word is finished; but the keys that it takes can be seen on their way to it. And a quick click would count
/// twice.
/// </summary>
static unsafe class X11Events
{
    const int KeyPress = 2, ButtonPress = 4, GenericEvent = 35;

    static nuint lastPress;

    public static void Watch()
    {
        if (SDL_GetCurrentVideoDriver() == "x11") SDL_SetX11EventHook(&OnEvent, 0);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool OnEvent(nint userData, nint happened)
    {
        var e = (Event*)happened;
        if (e->Type == KeyPress) InputFeed.OfferKeyToInputMethod();
        bool isPress = e->Type == GenericEvent && e->Kind == ButtonPress;
        return !(isPress && IsCopy(*e->Press));
    }

    /// <summary>
    /// The mouse reports each press, and so does the pointer that it moves. SDL drops this copy only while the button is down;
    /// but some window managers hold it back for a few milliseconds, and a tap on a touch pad is over by then.
    /// </summary>
    static bool IsCopy(in Press press)
    {
        if (press.Device != press.Source) return press.Time <= lastPress;

        // In a window without the focus, SDL takes only the copy.
        if (SDL_GetKeyboardFocus() is not null && SDL_GetKeyboardFocus() == SDL_GetMouseFocus()) lastPress = press.Time;
        return false;
    }

    /// <summary>XGenericEventCookie; every other event begins with its type, too.</summary>
    [StructLayout(LayoutKind.Sequential)]
    readonly struct Event
    {
        public readonly int Type;
        readonly nuint serial;
        readonly int isSent;
        readonly nint display;
        readonly int extension;
        public readonly int Kind;
        readonly uint cookie;
        public readonly Press* Press;
    }

    /// <summary>The beginning of XIDeviceEvent.</summary>
    [StructLayout(LayoutKind.Sequential)]
    readonly struct Press
    {
        readonly int type;
        readonly nuint serial;
        readonly int isSent;
        readonly nint display;
        readonly int extension, kind;
        public readonly nuint Time;
        public readonly int Device, Source;
    }
}
