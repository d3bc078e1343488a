using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine.Entities;

public sealed partial class CommandBuffer
{
    const int NoSlot = -1, UsualCommands = 256;

    enum Operation : byte { Destroy, Instantiate, Call, Add, Set, Remove, EnsureList, EmptyList }

    /// <param name="Subject">The store that it acts on, or the action that it calls.</param>
    /// <param name="Slot">Where that store keeps the value that it carries.</param>
    readonly record struct Command(
        Operation Operation, Entity Target, object? Subject = null, int Slot = NoSlot, Entity Template = default)
    {
        public Store Store => Unsafe.As<Store>(Subject!);
    }

    readonly List<Command> commands = new(UsualCommands);

    /// <summary>For each command its sort key in the upper half and its place in <see cref="commands"/> in the lower.</summary>
    readonly List<long> order = new(UsualCommands);
    bool needsSorting, isBatch;

    /// <summary>The system that a playback point last lent it to.</summary>
    internal EntitySystem? User { get; set; }

    public bool IsEmpty => commands.Count == 0;

    /// <summary>Carries everything out and leaves the buffer empty for new use.</summary>
    public void PlayBack()
    {
        try
        {
            if (needsSorting) order.Sort();
            foreach (long place in order) Apply(commands[(int)place]);
        }
        finally
        {
            Clear();
        }
    }

    /// <summary>
    /// Calls <paramref name="record"/> for 0 to count − 1 on several threads. Each batch records apart and the batches
    /// are joined in order, so the result is that of a plain loop whatever the threads' timing.
    /// </summary>
    public void RecordInParallel(int count, int batchSize, Action<int, CommandBuffer> record)
    {
        var batches = new CommandBuffer[(count + batchSize - 1) / batchSize];
        Parallel.For(0, batches.Length, number =>
        {
            var batch = batches[number] = new(entities) { isBatch = true };
            int end = Math.Min(count, (number + 1) * batchSize);
            for (int i = number * batchSize; i < end; i++) record(i, batch);
        });

        foreach (var batch in batches)
            foreach (long place in batch.order) Record((int)(place >> 32), batch.commands[(int)place]);
    }

    void Record(int key, in Command command)
    {
        long place = (long)key << 32 | (uint)commands.Count;
        needsSorting |= order.Count > 0 && place < order[^1];
        order.Add(place);
        commands.Add(command);
    }

    Command Carrying<T>(in T value, Operation operation, Entity target) where T : struct, IEntityData
    {
        var store = StoreOf<T>();
        if (!isBatch) return new(operation, target, store, store.Waiting.Keep(value));
        lock (entities) return new(operation, target, store, store.Waiting.Keep(value));
    }

    StoreOfKind<T> StoreOf<T>() where T : struct, IEntityData
    {
        if (!isBatch) return entities.StoreOf<T>();
        lock (entities) return entities.StoreOf<T>();
    }

    void Apply(in Command command)
    {
        var target = command.Target;
        if (command.Operation != Operation.Call && !entities.Exists(target)) return;
        switch (command.Operation)
        {
            case Operation.Call: ((Action<EntityManager>)command.Subject!)(entities); break;
            case Operation.Instantiate when entities.Exists(command.Template): entities.CopyInto(target, command.Template); break;
            case Operation.Instantiate or Operation.Destroy: entities.Destroy(target); break;
            case Operation.Remove: command.Store.Remove(target.Index); break;
            case Operation.Set when !command.Store.Present.Contains(target.Index): break;
            case Operation.Set or Operation.Add:
                entities.Sign(target, command.Store.TypeId);
                command.Store.Deliver(command.Slot, target.Index);
                break;
            case Operation.EnsureList or Operation.EmptyList:
                entities.Sign(target, command.Store.TypeId);
                ((IListStore)command.Store).Ensure(target.Index, emptied: command.Operation == Operation.EmptyList);
                break;
        }
    }

    void Clear()
    {
        foreach (ref readonly var command in CollectionsMarshal.AsSpan(commands))
            if (command.Slot != NoSlot) command.Store.Free(command.Slot);
        commands.Clear();
        order.Clear();
        needsSorting = false;
    }
}
