namespace Thornveil;

/// <summary>A service that <see cref="MainManager"/> builds, and disposes when a world is left.</summary>
public interface IManager : IDisposable
{
    void Init();
}
