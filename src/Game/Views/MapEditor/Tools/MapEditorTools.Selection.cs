namespace Thornveil.MapEditor;

// The selected box, and moving what is in it.
public sealed partial class MapEditorTools
{
    public MapBox? Selection { get; private set; }

    /// <summary>For another map.</summary>
    public void ForgetSelection() => Selection = null;

    /// <summary>
    /// Tiles, walls and liquids move and leave empty cells behind; items, creatures and markers stay. False at the edge of the
    /// map, and where furniture would be parted from its record or be covered.
    /// </summary>
    public bool MoveSelection(int deltaI, int deltaJ)
    {
        if (Selection is not { } from || (deltaI == 0 && deltaJ == 0)) return false;
        var to = from.Offset(deltaI, deltaJ);
        if (!CanEdit(to.Min) || !CanEdit(to.Max)) return false;

        var move = new MapGesture(Document);
        if (move.RecordedCellsIn(from) is not [] || move.RecordedCellsIn(to) is not [])
        {
            Refused?.Invoke("选区或目标位置有家具，无法移动");
            return false;
        }

        MapCell[] lifted = [.. from.Points().Select(Document.GetCell)];
        foreach (var point in from.Points()) move.SetCell(point, default);
        foreach (var (point, cell) in to.Points().Zip(lifted)) move.SetCell(point, cell);
        session.Record(move, "移动选区");
        Selection = to;
        return true;
    }
}
