namespace Thornveil;

/// <summary>A service that the main manager builds, and disposes when a world is left.</summary>
public interface IManager : IDisposable
{
    void Init();
}
