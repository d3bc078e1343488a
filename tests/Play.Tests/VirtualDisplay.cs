using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Play.Tests;

/// <summary>An X11 display that only one game uses.</summary>
sealed partial class VirtualDisplay : IDisposable
{
    readonly Process server = Process.Start(new ProcessStartInfo("Xvfb",
        ["-displayfd", "1", "-screen", "0", "1400x800x24", "-nolisten", "tcp", "-noreset"])
    {
        RedirectStandardOutput = true,
        RedirectStandardError = true,
    })!;

    readonly string name;

    public VirtualDisplay() => name = $":{server.StandardOutput.ReadLine()}";

    /// <summary>For the game's environment.</summary>
    public string Setting => $"DISPLAY={name}";

    public void End() => server.Kill();

    public void Dispose()
    {
        End();
        server.Dispose();
    }

    /// <summary>What the close button of a window does.</summary>
    public unsafe void AskWindowsToClose()
    {
        const int ClientMessage = 33, LongsInAnEvent = 24;
        nint display = XOpenDisplay(name);
        nint* windows;
        XQueryTree(display, XDefaultRootWindow(display), out _, out _, &windows, out int count);

        nint* request = stackalloc nint[LongsInAnEvent];
        request[0] = ClientMessage;
        request[5] = XInternAtom(display, "WM_PROTOCOLS", onlyIfExists: 0);
        request[6] = 32;
        request[7] = XInternAtom(display, "WM_DELETE_WINDOW", onlyIfExists: 0);
        for (int i = 0; i < count; i++)
        {
            request[4] = windows[i];
            XSendEvent(display, windows[i], propagate: 0, mask: 0, request);
        }
        XCloseDisplay(display);
    }

    [LibraryImport("libX11.so.6", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint XOpenDisplay(string name);

    [LibraryImport("libX11.so.6")]
    private static partial nint XDefaultRootWindow(nint display);

    [LibraryImport("libX11.so.6")]
    private static unsafe partial int XQueryTree(
        nint display, nint window, out nint root, out nint parent, nint** children, out int count);

    [LibraryImport("libX11.so.6", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint XInternAtom(nint display, string name, int onlyIfExists);

    [LibraryImport("libX11.so.6")]
    private static unsafe partial int XSendEvent(nint display, nint window, int propagate, nint mask, nint* happened);

    [LibraryImport("libX11.so.6")]
    private static partial int XCloseDisplay(nint display);
}
