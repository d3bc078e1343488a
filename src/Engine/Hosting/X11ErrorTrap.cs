using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Engine.Hosting;

/// <summary>
/// X11 ends the process at any error, and asking for a context without a driver is one. While the trap is set the call
/// merely fails, so that the player can be told what to install.
/// </summary>
readonly unsafe struct X11ErrorTrap : IDisposable
{
    readonly nint? usualHandler;

    public X11ErrorTrap()
    {
        if (SDL_GetCurrentVideoDriver() == "x11")
            usualHandler = XSetErrorHandler((nint)(delegate* unmanaged[Cdecl]<nint, nint, int>)&Ignore);
    }

    public void Dispose()
    {
        if (usualHandler is { } handler) XSetErrorHandler(handler);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Ignore(nint display, nint error) => 0;

    [DllImport("libX11.so.6")]
    static extern nint XSetErrorHandler(nint handler);
}
