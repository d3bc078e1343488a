using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Input;
using SDL;
using static SDL.SDL3;

namespace Engine.Hosting;

/// <summary>
/// Under X11 an input method may show the syllables in a window of its own, and tell the game nothing until the word is
/// finished. The keys that it takes can still be seen on their way to it.
/// </summary>
static unsafe class X11Typing
{
    const int KeyPress = 2;

    public static void Watch()
    {
        if (SDL_GetCurrentVideoDriver() == "x11") SDL_SetX11EventHook(&OnEvent, 0);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool OnEvent(nint userData, nint happened)
    {
        if (*(int*)happened == KeyPress) InputFeed.OfferKeyToInputMethod();
        return true;
    }
}
