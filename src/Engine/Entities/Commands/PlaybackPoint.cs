namespace Engine.Entities;

/// <summary>
/// A place in the frame where buffers are played, in the order they were created. A group that wants one of its own
/// declares it: <c>[In&lt;MyGroup&gt;(Place.Last)] sealed class MyCommands : PlaybackPoint;</c>
/// </summary>
public abstract class PlaybackPoint : EntitySystem
{
    readonly Queue<(CommandBuffer Buffer, Stack<CommandBuffer> Home)> waiting = new();

    // By system, so that each gets back a buffer that has already grown to its needs.
    readonly Dictionary<EntitySystem, Stack<CommandBuffer>> spare = [];

    /// <summary>Valid until this point has played it.</summary>
    public CommandBuffer CreateBuffer() => CreateBufferFor(this);

    internal CommandBuffer CreateBufferFor(EntitySystem system)
    {
        if (!spare.TryGetValue(system, out var home)) spare[system] = home = [];
        var buffer = home.TryPop(out var used) ? used : new(Entities);
        waiting.Enqueue((buffer, home));
        return buffer;
    }

    protected sealed override void OnUpdate() => PlayNow();

    /// <summary>Ahead of its place in the frame, for whoever must see the world with nothing left unsaid.</summary>
    public void PlayNow()
    {
        for (int due = waiting.Count; due > 0; due--)
        {
            var (buffer, home) = waiting.Dequeue();
            buffer.PlayBack();
            home.Push(buffer);
        }
    }
}

/// <summary>The usual point: asked in frame N, true at the start of frame N + 1.</summary>
[In<InitializationGroup>(Place.First)]
public sealed class NextFrameCommands : PlaybackPoint;

[In<InitializationGroup>(Place.Last)]
public sealed class EndOfInitializationCommands : PlaybackPoint;

[In<SimulationGroup>(Place.Last)]
public sealed class EndOfSimulationCommands : PlaybackPoint;
