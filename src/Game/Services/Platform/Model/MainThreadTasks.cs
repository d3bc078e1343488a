using System.Collections;
using System.Runtime.CompilerServices;
using Engine.Hosting;
using Engine.Scene;

namespace Thornveil.Platform;

/// <summary>SDKs and servers answer on threads of their own. Through these the game hears them on its own.</summary>
static class MainThreadTasks
{
    /// <summary>What follows <c>await task.OnMainThread()</c> runs on the main thread, in a later frame.</summary>
    public static Awaiter<T> OnMainThread<T>(this Task<T> task) => new(task);

    /// <summary>
    /// Hands the result on in a later frame. A fault of the task is thrown there, like any other fault of the game.
    /// </summary>
    public static void Then<T>(this Task<T> task, Action<T> onResult) =>
        task.OnMainThread().OnCompleted(() => onResult(task.GetAwaiter().GetResult()));

    /// <summary>Ends after this many seconds of the game's real clock, which also runs while a world is paused.</summary>
    public static Task<bool> Delay(float seconds)
    {
        var over = new TaskCompletionSource<bool>();
        MonoLinker.Instance.StartRoutine(Steps());
        return over.Task;

        IEnumerator Steps()
        {
            yield return Wait.RealSeconds(seconds);
            over.SetResult(true);
        }
    }

    public readonly struct Awaiter<T>(Task<T> task) : INotifyCompletion
    {
        public bool IsCompleted => false;

        public Awaiter<T> GetAwaiter() => this;
        public T GetResult() => task.GetAwaiter().GetResult();

        public void OnCompleted(Action continuation) => task.ContinueWith(
            _ => MainThread.Post(continuation), default, TaskContinuationOptions.ExecuteSynchronously, TaskScheduler.Default);
    }
}
