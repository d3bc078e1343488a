using Engine.Hosting;

namespace Thornveil.Launch;

/// <summary>What the console says already, in a box for who started the game by a click and never sees a console.</summary>
static class Notice
{
    public static void Show(string message)
    {
        if (!IsConsoleRead) Window.Tell(Launcher.Title, message);
    }

    /// <summary>
    /// Windows gives a program that was clicked no console at all. Linux gives it the journal, a log or nothing, but never
    /// a terminal or a pipe.
    /// </summary>
    static bool IsConsoleRead => OperatingSystem.IsLinux()
        ? !Console.IsErrorRedirected || new FileInfo("/proc/self/fd/2").LinkTarget?.StartsWith("pipe:") == true
        : Console.OpenStandardError() != Stream.Null;
}
