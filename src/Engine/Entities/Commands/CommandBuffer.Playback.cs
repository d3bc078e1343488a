using System.Runtime.CompilerServices;

namespace Engine.Entities;

public sealed partial class CommandBuffer
{
    readonly record struct Command(Operation Operation, int Argument, Entity Target);

    static int operationKinds;

    readonly List<Command> commands = [];

    /// <summary>For each command its sort key in the upper half and its place in <see cref="commands"/> in the lower.</summary>
    readonly List<long> order = [];
    readonly List<Operation> inUse = [];
    Operation?[] operations = [];
    bool needsSorting, isBatch;

    public bool IsEmpty => commands.Count == 0;

    /// <summary>Carries everything out and leaves the buffer empty for new use.</summary>
    public void PlayBack()
    {
        try
        {
            if (needsSorting) order.Sort();
            foreach (long place in order)
            {
                var (operation, argument, target) = commands[(int)place];
                if (operation is CallOperation || entities.Exists(target)) operation.Apply(entities, target, argument);
            }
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
            for (int i = number * batchSize; i < Math.Min(count, (number + 1) * batchSize); i++) record(i, batch);
        });

        foreach (var batch in batches)
            foreach (long place in batch.order)
            {
                var (operation, argument, target) = batch.commands[(int)place];
                Record((int)(place >> 32), target, (operation, argument));
            }
    }

    void Record(int key, Entity target, (Operation Operation, int Argument) what)
    {
        long place = (long)key << 32 | (uint)commands.Count;
        needsSorting |= order.Count > 0 && place < order[^1];
        order.Add(place);
        commands.Add(new(what.Operation, what.Argument, target));
    }

    /// <summary>This buffer's operation of one kind, which keeps the values of its commands.</summary>
    T Get<T>() where T : Operation, new()
    {
        int kind = Kind<T>.Number;
        if (kind >= operations.Length) Array.Resize(ref operations, (kind | 63) + 1);
        var operation = operations[kind] ??= new T();
        if (operation.IsEmpty) inUse.Add(operation);
        return Unsafe.As<T>(operation);
    }

    void Clear()
    {
        foreach (var operation in inUse) operation.Clear();
        inUse.Clear();
        commands.Clear();
        order.Clear();
        needsSorting = false;
    }

    static class Kind<T>
    {
        public static readonly int Number = Interlocked.Increment(ref operationKinds) - 1;
    }
}
