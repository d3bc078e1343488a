namespace Thornveil;

/// <summary>
/// The game's log. Messages begin with the class name in square brackets.
/// It passes them on to the engine's <see cref="Engine.Diagnostics.Log"/>, where every line ends up.
/// </summary>
public static class Debug
{
    /// <summary>A trace for developers: neither written nor even formatted unless the game is built with VERBOSE.</summary>
    [System.Diagnostics.Conditional("VERBOSE")]
    public static void Log(object? message) => Engine.Diagnostics.Log.Info($"{message}");

    public static void LogWarning(object? message) => Engine.Diagnostics.Log.Warning($"{message}");

    public static void LogError(object? message, Exception? cause = null) => Engine.Diagnostics.Log.Error($"{message}", cause);
}
