using Engine.Hosting;

namespace Thornveil.Platform;

/// <summary>Holds the one active channel and starts it, once however many ask.</summary>
public sealed class PlatformServiceHost : CSharpSingle<PlatformServiceHost>
{
    /// <summary>Those who wait for the start that is under way; null while none is.</summary>
    List<ResultCallback?>? waiting;

    /// <summary>Null before the first start and after <see cref="Shutdown"/>.</summary>
    public IPlatformChannel? Channel { get; private set; }

    public bool IsReady => Channel is { IsInitialized: true };

    /// <summary>For a publisher's code, from any thread. The action runs in the next frame.</summary>
    public static void RunOnMainThread(Action? action)
    {
        if (action is not null) MainThread.Post(action);
    }

    /// <summary>The same with a task, which ends when the action has run, and fails with whatever that throws.</summary>
    public static async Task RunOnMainThreadAsync(Action? action)
    {
        if (action is null) return;

        await Task.FromResult(true).OnMainThread();
        action();
    }

    /// <summary>Starts the channel of this build. After a failure the next call tries a new one.</summary>
    public void Bootstrap(ResultCallback? callback)
    {
        if (IsReady) callback?.Invoke(PlatformResult.Ok());
        else if (waiting is not null) waiting.Add(callback);
        else Bootstrap(PlatformChannelRegistry.CreateActive(), callback);
    }

    /// <summary>Puts this channel in the place of the one held so far.</summary>
    public void Bootstrap(IPlatformChannel? channel, ResultCallback? callback)
    {
        if (channel is null)
        {
            callback?.Invoke(PlatformResult.Fail("Channel is null"));
            return;
        }

        Channel?.Dispose();
        Channel = channel;
        var callers = waiting ??= [];
        callers.Add(callback);
        channel.Initialize(result =>
        {
            if (Channel != channel) return;
            waiting = null;
            PlatformEvents.RaiseInitialized(result);
            foreach (var caller in callers) caller?.Invoke(result);
        });
    }

    /// <summary>Whoever still waits for the start is not answered.</summary>
    public void Shutdown()
    {
        Channel?.Dispose();
        Channel = null;
        waiting = null;
    }

    public override void Dispose()
    {
        Shutdown();
        base.Dispose();
    }
}
