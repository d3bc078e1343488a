using System.Collections.Concurrent;
using System.Diagnostics;

namespace Thornveil.Scenarios;

/// <summary>The real relay, in a process of its own and on a free port of this machine.</summary>
public sealed class RelayProcess : IDisposable
{
    const string Greeting = "Listening on ";

    readonly ConcurrentQueue<string> log = new();

    public RelayProcess(params string[] options)
    {
        // All programs are built side by side: artifacts/bin/PROJECT/CONFIGURATION.
        var here = new DirectoryInfo(AppContext.BaseDirectory);
        string program = Path.Combine(here.Parent!.Parent!.FullName, "Relay", here.Name, "relay.dll");
        Process = Process.Start(
            new ProcessStartInfo("dotnet", [program, "--listen", "127.0.0.1:0", .. options]) { RedirectStandardOutput = true })!;

        string greeting = Process.StandardOutput.ReadLine() ?? throw new StartException("The relay did not start.");
        Url = new(greeting[Greeting.Length..]);
        new Thread(KeepLog) { IsBackground = true }.Start();
    }

    public Process Process { get; }

    public Uri Url { get; }

    public IEnumerable<string> Log => log;

    /// <summary>Kills it, as a power cut would.</summary>
    public void Dispose()
    {
        Process.Kill();
        Process.WaitForExit();
    }

    void KeepLog()
    {
        while (Process.StandardOutput.ReadLine() is { } line) log.Enqueue(line);
    }
}
