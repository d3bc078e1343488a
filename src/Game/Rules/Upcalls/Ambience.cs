namespace Thornveil;

/// <summary>Says when weather, music and the sounds of the land are wanted: only while a world is played.</summary>
[ResetWithGame]
public static class Ambience
{
    public static event Action? Resumed, Silenced;

    public static void Resume() => Resumed?.Invoke();

    public static void Silence() => Silenced?.Invoke();
}
