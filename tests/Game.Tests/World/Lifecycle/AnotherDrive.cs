namespace Thornveil.Tests;

/// <summary>
/// Has a folder moved to another drive and a link put in its place, as players do when the first is full. Where there is no
/// second drive that everybody may write to, it is the same one.
/// </summary>
sealed class AnotherDrive : IDisposable
{
    const string InMemory = "/dev/shm";

    readonly DirectoryInfo place = Directory.Exists(InMemory)
        ? Directory.CreateDirectory(Path.Combine(InMemory, $"thornveil-{Guid.NewGuid()}"))
        : Directory.CreateTempSubdirectory("thornveil-");

    public AnotherDrive(string folder)
    {
        SavedVersionsFixture.Copy(folder, place.FullName);
        Directory.Delete(folder, recursive: true);
        Directory.CreateSymbolicLink(folder, place.FullName);
    }

    public void Dispose() => place.Delete(recursive: true);
}
