using Engine.Hosting;
using Thornveil;
using Thornveil.Launch;

namespace Benchmarks;

/// <summary>The started application in a data folder of its own; both go when this is disposed.</summary>
sealed class ScratchApp : IDisposable
{
    public ScratchApp(uint? seed = 1, IFront? front = null) =>
        App.Start(new(Data.FullName) { Seed = seed, Front = front, FaultsAreFatal = true });

    public DirectoryInfo Data { get; } = Directory.CreateTempSubdirectory("thornveil-");

    /// <summary>
    /// In scripted frames, so that each run goes the same way, but with the preparations that a player's game makes and
    /// scripted ones leave out.
    /// </summary>
    public static void EnterAsInPlay(string name, uint seed)
    {
        Launcher.Precompile().Wait();
        Startup.Launch();
        QuickStart.NewWorld(name, seed);
        while (!QuickStart.IsPlaying) App.Step();
        Preloader.Run().Wait();
    }

    public void Dispose()
    {
        App.Stop();
        Data.Delete(recursive: true);
    }
}
