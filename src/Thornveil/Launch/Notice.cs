using Engine.Hosting;

namespace Thornveil.Launch;

/// <summary>What the console says already, in a box for those who start the game with a click and never see a console.</summary>
static class Notice
{
    public static void Show(string message)
    {
        if (!IsConsoleRead) Window.ShowMessageBox(Launcher.Title, message);
    }

    /// <summary>
    /// Windows gives a program that was clicked no console at all. Linux gives it the journal, the log of the session or
    /// nothing. A script that writes to a file of its own must not wait for somebody to close a box.
    /// </summary>
    static bool IsConsoleRead => OperatingSystem.IsLinux()
        ? !IsUnread(Path.GetFileName(new FileInfo("/proc/self/fd/2").LinkTarget))
        : Console.OpenStandardError() != Stream.Null;

    /// <param name="file">"socket:[123]", "null", or ".xsession-errors" and its like.</param>
    static bool IsUnread(string? file) =>
        file is null or "null" || file.StartsWith("socket:") || file.Contains("session");
}
