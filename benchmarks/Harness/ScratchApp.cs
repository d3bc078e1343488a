using Engine.Hosting;

namespace Benchmarks;

/// <summary>The started application in a data folder of its own; both go when this is disposed.</summary>
sealed class ScratchApp : IDisposable
{
    public ScratchApp(uint? seed = 1, IFront? front = null) =>
        App.Start(new(Data.FullName) { Seed = seed, Front = front, FaultsAreFatal = true });

    public DirectoryInfo Data { get; } = Directory.CreateTempSubdirectory("thornveil-");

    public void Dispose()
    {
        App.Stop();
        Data.Delete(recursive: true);
    }
}
