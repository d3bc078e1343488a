namespace Thornveil.MapEditor;

// The selected box, and moving what is in it.
public sealed partial class MapEditorTools
{
    /// <summary>The last move of the selection. While it is the newest step of the history, the next one replaces it.</summary>
    IMapEditCommand? push;

    public MapBox? Selection { get; private set; }

    /// <summary>For another map.</summary>
    public void ForgetSelection() => Selection = null;

    /// <summary>
    /// All that is in it moves, and leaves empty cells behind. Pushed again, it goes on: what it has passed over is as it was,
    /// and the whole way is one step of the history. False at the edge of the map, and where furniture would be parted from its
    /// record, or something in the way would be covered.
    /// </summary>
    public bool MoveSelection(int deltaI, int deltaJ)
    {
        if (Selection is not { } selected || (deltaI == 0 && deltaJ == 0)) return false;
        var to = selected.Offset(deltaI, deltaJ);
        if (!CanEdit(to.Min) || !CanEdit(to.Max)) return false;

        var history = session.CommandStack;
        bool goesOn = push is not null && push == history.Newest && history.TryUndo(Document);
        if (TryMove(Selection.Value, to)) return true;
        if (goesOn) history.TryRedo(Document);
        return false;
    }

    void Select(MapBox box)
    {
        Selection = box;
        push = null;
    }

    bool TryMove(MapBox from, MapBox to)
    {
        if (from == to) return session.ShowChanges();
        var move = new MapGesture(Document);
        if (move.RecordedCellsIn(from) is not [] || move.RecordedCellsIn(to) is not [])
        {
            Refused?.Invoke("选区或目标位置有家具，无法移动");
            return false;
        }
        if (Document.Entities.Exists(entity => to.Contains(entity.Point) && !from.Contains(entity.Point)))
        {
            Refused?.Invoke("目标位置有生物或物品，无法移动");
            return false;
        }

        var (rows, columns) = (to.Min.I - from.Min.I, to.Min.J - from.Min.J);
        MapCell[] lifted = [.. from.Points().Select(Document.GetCell)];
        foreach (var point in from.Points()) move.SetCell(point, default);
        foreach (var (point, cell) in to.Points().Zip(lifted)) move.SetCell(point, cell);
        foreach (var entity in Document.Entities.FindAll(entity => from.Contains(entity.Point)))
            move.Shift(entity, rows, columns);
        foreach (var marker in Document.Markers.FindAll(marker => from.Contains(new(marker.i, marker.j))))
            move.Shift(marker, rows, columns);
        move.Do(new SelectionCommand(selection => Selection = selection, from, to));
        session.Record(move, "移动选区");
        push = session.CommandStack.Newest;
        return true;
    }
}
