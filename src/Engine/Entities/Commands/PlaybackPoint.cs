namespace Engine.Entities;

/// <summary>
/// A place in the frame where buffers are played, in the order they were created. A group that wants one of its own
/// declares it: <c>[In&lt;MyGroup&gt;(Place.Last)] sealed class MyCommands : PlaybackPoint;</c>
/// </summary>
public abstract class PlaybackPoint : EntitySystem
{
    readonly Queue<CommandBuffer> waiting = new();
    readonly List<CommandBuffer> spare = [];

    /// <summary>Valid until this point has played it.</summary>
    public CommandBuffer CreateBuffer() => CreateBufferFor(this);

    internal CommandBuffer CreateBufferFor(EntitySystem system)
    {
        var buffer = TakeSpare(system) ?? TakeSpare(user: null) ?? new(Entities);
        buffer.User = system;
        waiting.Enqueue(buffer);
        return buffer;
    }

    /// <summary>For this many systems that have not asked for a buffer yet.</summary>
    internal void Reserve(int buffers)
    {
        for (int unused = spare.Count(buffer => buffer.User is null); unused < buffers; unused++) spare.Add(new(Entities));
        spare.EnsureCapacity(spare.Count + waiting.Count);
        waiting.EnsureCapacity(spare.Capacity);
    }

    protected sealed override void OnUpdate() => PlayNow();

    /// <summary>Ahead of its place in the frame, for whoever must see the world with no change pending.</summary>
    public void PlayNow()
    {
        for (int due = waiting.Count; due > 0; due--)
        {
            var buffer = waiting.Dequeue();
            buffer.PlayBack();
            spare.Add(buffer);
        }
    }

    /// <summary>Each system gets back a buffer that has already grown to its needs.</summary>
    CommandBuffer? TakeSpare(EntitySystem? user)
    {
        for (int index = spare.Count - 1; index >= 0; index--)
        {
            var buffer = spare[index];
            if (buffer.User != user) continue;
            spare[index] = spare[^1];
            spare.RemoveAt(spare.Count - 1);
            return buffer;
        }
        return null;
    }
}

/// <summary>The usual point: recorded in frame N, in effect at the start of frame N + 1.</summary>
[In<InitializationGroup>(Place.First)]
public sealed class NextFrameCommands : PlaybackPoint;

[In<InitializationGroup>(Place.Last)]
public sealed class EndOfInitializationCommands : PlaybackPoint;

[In<SimulationGroup>(Place.Last)]
public sealed class EndOfSimulationCommands : PlaybackPoint;
