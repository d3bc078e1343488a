using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine.Entities;

public sealed partial class CommandBuffer
{
    const int NoSlot = -1, UsualCommands = 256;

    enum Operation : byte { Destroy, Instantiate, Call, Add, Set, Remove, EnsureList }

    /// <param name="Subject">The store that it acts on, or the action that it calls.</param>
    /// <param name="Slot">Where that store keeps the value that it carries.</param>
    readonly record struct Command(
        Operation Operation, Entity Target, object? Subject = null, int Slot = NoSlot, Entity Template = default)
    {
        public Store Store => Unsafe.As<Store>(Subject!);
    }

    readonly List<Command> commands = new(UsualCommands);

    /// <summary>The system that a playback point last lent it to.</summary>
    internal EntitySystem? User { get; set; }

    public bool IsEmpty => commands.Count == 0;

    /// <summary>Carries everything out and leaves the buffer empty for reuse.</summary>
    public void PlayBack()
    {
        try
        {
            foreach (var command in commands) Apply(command);
        }
        finally
        {
            Clear();
        }
    }

    Command Carrying<T>(in T value, Operation operation, Entity target) where T : struct, IEntityData
    {
        var store = entities.StoreOf<T>();
        return new(operation, target, store, store.Waiting.Keep(value));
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
            case Operation.EnsureList:
                entities.Sign(target, command.Store.TypeId);
                ((IListStore)command.Store).Ensure(target.Index);
                break;
        }
    }

    void Clear()
    {
        foreach (ref readonly var command in CollectionsMarshal.AsSpan(commands))
            if (command.Slot != NoSlot) command.Store.Free(command.Slot);
        commands.Clear();
    }
}
