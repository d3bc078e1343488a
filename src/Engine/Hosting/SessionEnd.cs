using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine.Hosting;

/// <summary>
/// Windows asks every window before it logs the player off, shuts down or restarts for an update, and ends the process once
/// it has the answer, or some seconds later. SDL says yes and tells nobody, so the game answers in its place, and saves first.
/// If that fails it says no, and Windows lets the player decide.
/// </summary>
static unsafe class SessionEnd
{
    const int WindowProcedure = -4;
    const uint MayTheSessionEnd = 0x11, TheSessionEnds = 0x16;

    static nint usualProcedure;

    public static void Watch(nint window) => usualProcedure =
        SetWindowLongPtrW(window, WindowProcedure, (nint)(delegate* unmanaged[Stdcall]<nint, uint, nint, nint, nint>)&Take);

    /// <summary>
    /// Both come on the main thread, while that reads input or waits for some other answer of the desktop. No rule of a game
    /// does either, so nothing is half done.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvStdcall)])]
    static nint Take(nint window, uint message, nint first, nint second)
    {
        const nint Yes = 1, No = 0;
        switch (message)
        {
            case MayTheSessionEnd:
                App.CloseAtOnce();
                return App.WantsToQuit ? Yes : No;

            // This mostly follows so soon that no frame is left in which to end in order.
            case TheSessionEnds when first != 0:
                App.Stop();
                Environment.Exit(0);
                break;
        }
        return CallWindowProcW(usualProcedure, window, message, first, second);
    }

    [DllImport("user32")]
    static extern nint SetWindowLongPtrW(nint window, int what, nint value);

    [DllImport("user32")]
    static extern nint CallWindowProcW(nint procedure, nint window, uint message, nint first, nint second);
}
