namespace Vesk.Framework;

/// <summary>What the facade has done when it starts, is reset and ends, without knowing the game.</summary>
public interface IGameManagers
{
    void Build();

    /// <summary>After <see cref="Build"/>, once proxies can be asked for.</summary>
    void LoadSettings();

    void TearDown();
}
