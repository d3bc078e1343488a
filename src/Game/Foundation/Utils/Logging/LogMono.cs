using Engine.Scene;
using Engine.Storage;

namespace Vesk.Utils;

/// <summary>
/// Keeps the first error of each run in a file that a player can send us, and the last, which may have ended it. Those in between
/// mostly follow from the first.
/// </summary>
public sealed class LogMono : Behaviour
{
    public const string FileName = "ThornveilLog.txt";
    const int MaxLines = 50;

    int errorsSeen;
    volatile string[]? unwritten, last;

    protected override void OnCreate() => Log.Message += ReceivedLogThreaded;

    protected override void OnUpdate() => SaveLog();

    protected override void OnDestroy()
    {
        Log.Message -= ReceivedLogThreaded;
        SaveLog();
        unwritten = last;
        SaveLog();
    }

    void ReceivedLogThreaded(LogMessage message)
    {
        if (message.Level != LogLevel.Error) return;
        string stack = message.Stack == "" ? Environment.StackTrace : message.Stack;
        string[] entry = [$"{DateTime.Now:yyyy-MM-dd HH:mm:ss}", message.Text, stack];
        if (Interlocked.Increment(ref errorsSeen) == 1) unwritten = entry;
        else last = entry;
    }

    void SaveLog()
    {
        if (unwritten is not { } entry) return;
        unwritten = null;
        try
        {
            string file = DataFolder.PathOf(FileName);
            string[] older = File.Exists(file) ? File.ReadAllLines(file) : [];
            File.WriteAllLines(file, older.Concat(entry).TakeLast(MaxLines));
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            // The log itself cannot be written, so the failure cannot be logged.
        }
    }
}
