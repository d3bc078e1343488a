namespace Thornveil.Tests;

/// <summary>
/// Moves a folder to another drive and puts a link in its place, as players do when the first is full. Where there is no
/// second drive that everybody may write to, it is the same one.
/// </summary>
sealed class AnotherDrive : IDisposable
{
    const string InMemory = "/dev/shm";

    readonly DirectoryInfo place = MakePlace();

    public AnotherDrive(string folder)
    {
        try
        {
            SavedVersionsFixture.Copy(folder, Mount);
            Directory.Delete(folder, recursive: true);
            Directory.CreateSymbolicLink(folder, Mount);
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    string Mount => Path.Combine(place.FullName, "mount");
    string Away => Path.Combine(place.FullName, "away");

    /// <summary>Leaves an empty mount point.</summary>
    public void Unmount()
    {
        Directory.Move(Mount, Away);
        Directory.CreateDirectory(Mount);
    }

    /// <summary>Fails if anything was written there meanwhile.</summary>
    public void MountAgain()
    {
        Directory.Delete(Mount);
        Directory.Move(Away, Mount);
    }

    public void Dispose() => place.Delete(recursive: true);

    static DirectoryInfo MakePlace()
    {
        try
        {
            if (Directory.Exists(InMemory))
                return Directory.CreateDirectory(Path.Combine(InMemory, $"thornveil-{Guid.NewGuid()}"));
        }
        catch (UnauthorizedAccessException)
        {
            // Some containers have it, but only for the administrator.
        }
        return Directory.CreateTempSubdirectory("thornveil-");
    }
}
