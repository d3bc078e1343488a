using Engine.Hosting;
using Engine.Time;

namespace TestSupport;

/// <summary>
/// The application without a window, scripted, in a data folder of its own. Derive a test class from it, or make one.
/// </summary>
public class RunningApp : IDisposable
{
    readonly DirectoryInfo data = Directory.CreateTempSubdirectory("thornveil-");

    public RunningApp()
    {
        Log.Message += Note;
        Restart();
    }

    /// <summary>The warnings and errors so far.</summary>
    public List<string> Complaints { get; } = [];

    public static void Frames(int count = 1)
    {
        for (int frame = 0; frame < count; frame++) App.Step();
    }

    public static void Seconds(float seconds) => Frames(Round.HalfToEven(seconds / Clock.FixedStep));

    public virtual void Dispose()
    {
        App.Stop();
        Log.Message -= Note;
        data.Delete(recursive: true);
    }

    /// <summary>Ends the run and begins the next with the same data folder.</summary>
    protected internal void Restart()
    {
        App.Stop();
        App.Start(new(data.FullName) { Seed = 1, FaultsAreFatal = true });
    }

    void Note(LogMessage message)
    {
        if (message.Level == LogLevel.Info) return;
        lock (Complaints) Complaints.Add(message.Text);
    }
}
