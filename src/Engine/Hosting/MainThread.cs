using System.Collections.Concurrent;

namespace Engine.Hosting;

/// <summary>How work done off the frame hands in its result.</summary>
public static class MainThread
{
    static readonly ConcurrentQueue<Action> queue = new();

    /// <summary>From any thread; the action runs at the start of the next frame.</summary>
    public static void Post(Action action) => queue.Enqueue(action);

    internal static void RunPosted()
    {
        for (int due = queue.Count; due > 0 && queue.TryDequeue(out var action); due--)
        {
            try { action(); }
            catch (Exception e) when (Log.Survives(e, typeof(MainThread))) { }
        }
    }

    internal static void Clear() => queue.Clear();
}
