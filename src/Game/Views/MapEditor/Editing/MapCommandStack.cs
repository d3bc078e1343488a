namespace Thornveil.MapEditor;

/// <summary>One change of a map that can be taken back.</summary>
public interface IMapEditCommand
{
    string Name { get; set; }

    /// <summary>The memory that the command keeps alive.</summary>
    int EstimatedBytes { get; }

    void Execute(MapDocument document);

    void Undo(MapDocument document);
}

/// <summary>The editor's history. The oldest commands are forgotten when there are too many or they weigh too much.</summary>
public sealed class MapCommandStack
{
    readonly LinkedList<IMapEditCommand> undo = [];
    readonly Stack<IMapEditCommand> redo = [];
    long undoBytes;

    public int MaxSteps { get; set; } = MapEditorConstants.MaxUndoSteps;
    public int UndoCount => undo.Count;
    public int RedoCount => redo.Count;
    public IMapEditCommand? Newest => undo.Last?.Value;
    public bool CanUndo => UndoCount > 0;
    public bool CanRedo => RedoCount > 0;

    public void Execute(IMapEditCommand? command, MapDocument? document)
    {
        if (command is null || document is null) return;
        command.Execute(document);
        PushExecuted(command);
    }

    /// <summary>Records a command whose effect is in the document already.</summary>
    public void PushExecuted(IMapEditCommand command)
    {
        redo.Clear();
        Remember(command);
    }

    public void RecordExecuted(IMapEditCommand? command)
    {
        if (command is not null) PushExecuted(command);
    }

    public bool TryUndo(MapDocument? document)
    {
        if (document is null || undo.Last is not { } newest) return false;
        Forget(newest);
        newest.Value.Undo(document);
        redo.Push(newest.Value);
        return true;
    }

    public bool TryRedo(MapDocument? document)
    {
        if (document is null || !redo.TryPop(out var command)) return false;
        command.Execute(document);
        Remember(command);
        return true;
    }

    public void Clear()
    {
        undo.Clear();
        redo.Clear();
        undoBytes = 0;
    }

    void Remember(IMapEditCommand command)
    {
        undo.AddLast(command);
        undoBytes += Weight(command);
        while (undo.Count > MaxSteps || undoBytes > MapEditorConstants.MaxUndoBytes) Forget(undo.First!);
    }

    void Forget(LinkedListNode<IMapEditCommand> step)
    {
        undo.Remove(step);
        undoBytes -= Weight(step.Value);
    }

    static int Weight(IMapEditCommand command) => Math.Max(0, command.EstimatedBytes);
}
