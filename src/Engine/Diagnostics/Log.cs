using System.Collections.Concurrent;

namespace Engine.Diagnostics;

public enum LogLevel { Info, Warning, Error }

public readonly record struct LogMessage(LogLevel Level, string Text, string Stack = "");

/// <summary>The console of the running program. Any thread may write to it.</summary>
public static class Log
{
    static readonly ConcurrentDictionary<string, bool> alreadySaid = new();

    /// <summary>Raised on the thread that wrote the message.</summary>
    public static event Action<LogMessage>? Message;

    /// <summary>For each fault that a frame survives, with the culprit. What has failed is still being cleared away.</summary>
    public static event Action<object, Exception>? Survived;

    /// <summary>Tests and scenarios set this, so that a fault in a system or behaviour ends the run.</summary>
    public static bool FaultsAreFatal { get; set; }

    public static void Info(string text) => Write(new(LogLevel.Info, text));

    public static void Warning(string text) => Write(new(LogLevel.Warning, text));

    public static void Error(string text, Exception? cause = null) =>
        Write(new(LogLevel.Error, cause is null ? text : $"{text}: {cause.Message}", cause?.ToString() ?? ""));

    /// <summary>True the first time in a run that it is asked about a text.</summary>
    public static bool IsNews(string text) => alreadySaid.TryAdd(text, true);

    /// <summary>For what would otherwise be said every frame.</summary>
    /// <param name="topic">For a text whose numbers vary: only the first of this topic is said.</param>
    public static void WarningOnce(string text, string? topic = null)
    {
        if (IsNews(topic ?? text)) Warning(text);
    }

    /// <inheritdoc cref="WarningOnce"/>
    public static void ErrorOnce(string text, string? topic = null)
    {
        if (IsNews(topic ?? text)) Error(text);
    }

    /// <summary>
    /// An exception filter for calls into code that may be broken: <c>catch (Exception e) when (Log.Survives(e, this))</c>.
    /// Logs each fault once and lets the frame go on.
    /// </summary>
    public static bool Survives(Exception fault, object culprit)
    {
        if (FaultsAreFatal) return false;
        string source = $"[{(culprit as Type ?? culprit.GetType()).Name}] {fault.GetType().Name}";
        if (IsNews(source + fault.TargetSite)) Error(source, fault);
        Survived?.Invoke(culprit, fault);
        return true;
    }

    internal static void Reset()
    {
        alreadySaid.Clear();
        Survived = null;
    }

    static void Write(LogMessage message)
    {
        var console = message.Level == LogLevel.Info ? Console.Out : Console.Error;
        try
        {
            console.WriteLine(message.Stack == "" ? message.Text : $"{message.Text}\n{message.Stack}");
        }
        catch (IOException)
        {
            // The terminal has been closed, but the program still has its work to save.
        }
        Message?.Invoke(message);
    }
}
