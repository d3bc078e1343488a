using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Time;

namespace Engine.Hosting;

/// <summary>
/// Logging off, a shutdown and a restart take the desktop away under the game, which then saves without another frame. All
/// this comes on the main thread, while that reads input, shows a frame or waits for some other answer from the desktop. No rule
/// of a game does any of these, so nothing is half done.
/// </summary>
static unsafe class SessionEnd
{
    const int WindowProcedure = -4;
    const uint MayTheSessionEnd = 0x11, TheSessionEnds = 0x16;

    static nint usualProcedure;
    static long savedFrame;

    /// <summary>
    /// Windows asks every window first, and ends the process soon after the session. SDL says yes and tells nobody, so the
    /// game answers in its place.
    /// </summary>
    public static void WatchWindows(nint window) => usualProcedure =
        SetWindowLongPtrW(window, WindowProcedure, (nint)(delegate* unmanaged[Stdcall]<nint, uint, nint, nint, nint>)&Take);

    /// <summary>X11 merely goes away, and its library then ends the process.</summary>
    public static void WatchX11() => XSetIOErrorHandler((nint)(delegate* unmanaged[Cdecl]<nint, int>)&LoseX11);

    /// <summary>Without a display, drawing one more frame might never end.</summary>
    public static void SaveAndEndProcess()
    {
        App.SaveAtOnce();
        EndProcess();
    }

    /// <summary>After a no the player decides. He or any program may call it off, and then the game goes on.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvStdcall)])]
    static nint Take(nint window, uint message, nint first, nint second)
    {
        const nint Yes = 1, No = 0;
        switch (message)
        {
            case MayTheSessionEnd:
                savedFrame = Clock.Frame;
                return App.SaveAtOnce() ? Yes : No;

            // Usually at once, but he may have played on while another program was being asked.
            case TheSessionEnds when first != 0:
                if (Clock.Frame != savedFrame) App.SaveAtOnce();
                EndProcess();
                break;
        }
        return CallWindowProcW(usualProcedure, window, message, first, second);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int LoseX11(nint display)
    {
        SaveAndEndProcess();
        return 0;
    }

    /// <summary>No frame is left in which to end in order. Whoever waits for a result has already set the exit code.</summary>
    static void EndProcess()
    {
        App.Stop();
        Environment.Exit(Environment.ExitCode);
    }

    [DllImport("user32")]
    static extern nint SetWindowLongPtrW(nint window, int what, nint value);

    [DllImport("user32")]
    static extern nint CallWindowProcW(nint procedure, nint window, uint message, nint first, nint second);

    [DllImport("libX11.so.6")]
    static extern nint XSetIOErrorHandler(nint handler);
}
