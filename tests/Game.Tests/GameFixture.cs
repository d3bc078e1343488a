using Engine.Entities;
using Engine.Hosting;

namespace Game.Tests;

/// <summary>
/// The real game without a window, started as the program starts it: <c>using var game = new GameFixture();</c>. It
/// stands at the title, with a data folder of its own and scripted clocks. A fault in a system fails the test.
/// </summary>
public sealed class GameFixture : IDisposable
{
    readonly DirectoryInfo dataFolder = Directory.CreateTempSubdirectory("thornveil-");
    readonly List<LogMessage> messages = [];

    public GameFixture(short height = 64, short width = 64, uint seed = 1)
    {
        Log.Message += Remember;
        try
        {
            App.Start(new AppOptions(dataFolder.FullName) { Seed = seed, FaultsAreFatal = true });
            Main.Launch(new WorldSize(height, width));
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    public World World => World.Default!;
    public EntityManager Entities => World.Entities;

    /// <summary>What has been logged since the start.</summary>
    public IEnumerable<string> Errors => Logged(LogLevel.Error);
    public IEnumerable<string> Warnings => Logged(LogLevel.Warning);

    /// <summary>Lets the rules run, as entering a world does.</summary>
    public void StartSimulation() => World.GetSystem<SimulationGroup>().Enabled = true;

    public void Step(int frames = 1)
    {
        for (int frame = 0; frame < frames; frame++) App.Step();
    }

    public void StepSeconds(float seconds) => Step(Round.HalfToEven(seconds * App.FullFrameRate));

    /// <summary>Fails when it has not happened after so many frames.</summary>
    public void StepUntil(Func<bool> happened, int mostFrames = 600)
    {
        for (int frame = 0; frame < mostFrames && !happened(); frame++) App.Step();
        Assert.True(happened(), $"It has not happened in {mostFrames} frames.");
    }

    public void Dispose()
    {
        App.Stop();
        Log.Message -= Remember;
        dataFolder.Delete(recursive: true);
    }

    void Remember(LogMessage message)
    {
        lock (messages) messages.Add(message);
    }

    List<string> Logged(LogLevel level)
    {
        lock (messages) return [.. messages.Where(message => message.Level == level).Select(message => message.Text)];
    }
}
