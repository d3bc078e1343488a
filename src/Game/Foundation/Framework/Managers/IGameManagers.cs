namespace Vesk.Framework;

/// <summary>Lets the facade build and dispose the game's managers without naming them.</summary>
public interface IGameManagers
{
    void Build();

    /// <summary>After <see cref="Build"/>, once proxies can be asked for.</summary>
    void LoadSettings();

    void TearDown();
}
