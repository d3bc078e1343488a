using Engine.Time;
using Console = Engine.Diagnostics.Log;

namespace Vesk.Utils;

/// <summary>
/// The log of the resource, table and file helpers: each line gives the time of day and the frame.
/// New code writes to <see cref="Log"/>, or to <see cref="Debug"/> in the game's rules and services.
/// </summary>
[ResetWithGame(nameof(Reset))]
public static class Logger
{
    const int FrameWrap = 999;
    const string Separator = "  ,  ";

    public static bool enable = true;
    public static bool addTime = true;

    static void Reset() => enable = addTime = true;

    public static void Log(string text) => Write(Console.Info, text);
    public static void LogWarning(string text) => Write(Console.Warning, text);
    public static void LogError(string text) => Write(line => Console.Error(line), text);

    /// <summary>Logs a dump of each object.</summary>
    public static void LogError(params object?[] message) => LogError(ObjectToString(message));

    public static void LogFormat(string format, params object?[] values) => Log(string.Format(format, values));
    public static void LogWarningFormat(string format, params object?[] values) => LogWarning(string.Format(format, values));
    public static void LogErrorFormat(string format, params object?[] values) => LogError(string.Format(format, values));

    public static string AddDT(string text) => addTime ? Stamp(DateTime.Now, Clock.Frame) + text : text;

    public static string ObjectToString(params object?[] values) =>
        string.Concat(values.Select(value => LoggerJson.ToJson(value) + Separator));

    internal static string Stamp(DateTime time, int frame) => $"{time:HH:mm:ss}.{time.Millisecond}-{frame % FrameWrap}: ";

    static void Write(Action<string> console, string text)
    {
        if (enable) console(AddDT(text));
    }
}
