using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Engine.Hosting;

/// <summary>The signals by which a person or the system ends a program do what the close button does.</summary>
static class EndSignals
{
    /// <summary>Never released: a signal that comes while the game is shutting down would end it halfway.</summary>
    static readonly PosixSignalRegistration[] registrations =
    [
        PosixSignalRegistration.Create(PosixSignal.SIGINT, CloseInOrder),
        PosixSignalRegistration.Create(PosixSignal.SIGTERM, CloseInOrder),
        PosixSignalRegistration.Create(PosixSignal.SIGHUP, CloseWithTerminal),
    ];

    /// <summary>In seconds. At log-out a game started by "dotnet run" gets two signals at once.</summary>
    const double Patience = 2;

    static volatile bool isClosing;
    static long closingSince;

    /// <summary>From the first frame on.</summary>
    public static void Heed()
    {
        isClosing = false;
        GC.KeepAlive(registrations);
    }

    /// <summary>After <see cref="Patience"/> without an answer, a second signal ends the process, even if it hangs.</summary>
    static void CloseInOrder(PosixSignalContext signal)
    {
        if (!isClosing) closingSince = Stopwatch.GetTimestamp();
        isClosing = true;
        signal.Cancel = Stopwatch.GetElapsedTime(closingSince).TotalSeconds < Patience;
        MainThread.Post(() =>
        {
            App.AskToClose();
            isClosing = App.WantsToQuit;
        });
    }

    /// <summary>A terminal that closes may say so twice, and nobody is left to be impatient.</summary>
    static void CloseWithTerminal(PosixSignalContext signal)
    {
        signal.Cancel = true;
        MainThread.Post(() =>
        {
            if (!App.WantsToQuit) App.AskToClose();
        });

        // Windows ends the process as soon as this returns, and after some seconds if it does not.
        if (OperatingSystem.IsWindows()) Thread.Sleep(Timeout.Infinite);
    }
}
