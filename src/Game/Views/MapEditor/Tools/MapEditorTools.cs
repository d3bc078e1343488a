using static Thornveil.MapEditor.MapEditorToolKind;

namespace Thornveil.MapEditor;

public enum MapEditorToolKind { Brush, Erase, Eyedropper, RectFill, Selection, MoveSelection, Property, Pan }

public enum MapEditorLayer { Foreground, Wall, Liquid, Entity, Marker }

/// <summary>What the hand holds, and what a press, a drag and a release on cells do with it. This file: the gesture.</summary>
public sealed partial class MapEditorTools(MapEditorSession session)
{
    /// <summary>What is painted without the rules of placement: by the fill, and by the brush after the eyedropper.</summary>
    MapCell selectedCell;

    MapGesture? gesture;
    MapPoint dragStart, last;

    /// <summary>With the reason, in words for the player.</summary>
    public event Action<string>? Refused;

    /// <summary>The property tool was used on a cell that has no direction to turn.</summary>
    public event Action<MapPoint>? Inspected;

    /// <summary>The eyedropper has taken this, which need not be in the palette.</summary>
    public event Action<MapCell>? PickedUp;

    public MapEditorToolKind Tool { get; set; }

    /// <summary>Where the eraser and the eyedropper work, and which half of a picked-up cell is painted.</summary>
    public MapEditorLayer Layer { get; set; }

    public int BrushSize { get; private set; } = 1;
    public EditorPaletteItem? SelectedPaletteItem { get; private set; }
    public bool IsInGesture => gesture is not null;

    MapDocument Document => session.Document!;

    int IdOfPicked => Layer == MapEditorLayer.Wall
        ? ConfigManager.GetWallIdByTypeAndState(selectedCell.wallType, selectedCell.wallState)
        : ConfigManager.GetTileIdByTypeAndState(selectedCell.tileType, selectedCell.tileState);

    /// <summary>Furniture is placed once, where the pointer is let go.</summary>
    bool PlacesOnRelease => Tool == Brush && SelectedPaletteItem is { IsContinuous: false };

    public void CycleBrushSize() => BrushSize = BrushSize == 5 ? 1 : BrushSize + 2;

    public void SelectPaletteItem(EditorPaletteItem entry)
    {
        SelectedPaletteItem = entry;
        selectedCell = entry.Cell;
        Tool = Brush;
        Layer = LayerOf(entry);
    }

    /// <summary>It was chosen, or it is what the eyedropper took.</summary>
    public bool Holds(EditorPaletteItem entry) =>
        SelectedPaletteItem is { } chosen ? chosen == entry : !entry.Cell.IsEmpty && entry.Id == IdOfPicked;

    /// <summary>A tile that need not be in the palette, for the tool that is in hand.</summary>
    public void SelectBasicTile(short type, byte state)
    {
        int id = ConfigManager.GetTileIdByTypeAndState(type, state);
        selectedCell = selectedCell with { tileType = type, tileState = state };
        SelectedPaletteItem =
            new(id, EditorPaletteCategory.Block, EditorPlacementKind.Tile, Name: "") { Cell = selectedCell, IsContinuous = true };
        Layer = MapEditorLayer.Foreground;
    }

    public void Press(MapPoint point)
    {
        Interrupt();
        if (Tool == Pan || !CanEdit(point)) return;

        // The rules of placement ask the grid.
        session.CatchUp();
        if (Tool == Erase && RemovalAt(point) is { } removal) session.Execute(removal);
        else if (Tool == Property) Adjust(point);
        else if (Tool == Eyedropper) PickUp(point);
        else if (Tool is (Brush or RectFill) && HoldsObject) PlaceObject(point);
        else
        {
            gesture = new(Document);
            dragStart = last = point;
            DragTo(point);
        }
    }

    public void DragTo(MapPoint point)
    {
        if (gesture is null || Tool is not (Brush or Erase) || PlacesOnRelease) return;
        foreach (var step in last.LineTo(point).Where(Document.Contains)) ApplyBrushAt(step, gesture);
        last = point;
        session.ShowChanges(withObjects: gesture.HasChangedObjects);
    }

    public void Release(MapPoint point)
    {
        if (gesture is not null && PlacesOnRelease) ApplyBrushAt(point, gesture);
        if (SpanTo(point) is { } span)
        {
            if (Tool == RectFill) Paint(span, gesture!);
            else Select(span);
        }
        Interrupt();
    }

    /// <summary>Ends the gesture where it is. What it has painted stays, and can be undone.</summary>
    public void Interrupt()
    {
        if (gesture is not null) session.Record(gesture, Tool switch { Erase => "擦除", RectFill => "矩形填充", _ => "绘制" });
        gesture = null;
    }

    /// <summary>The box that a release here would fill or select. Outside the map it reaches to the edge.</summary>
    public MapBox? SpanTo(MapPoint point)
    {
        if (!IsInGesture || Tool is not (RectFill or MapEditorToolKind.Selection)) return null;
        var span = MapBox.Between(dragStart, Document.Nearest(point));
        if (Tool != RectFill) return span;

        // A wide brush fills as far around both corners as it would paint there.
        var (min, max) = span.Grow(BrushSize / 2);
        return new(Document.Nearest(min), Document.Nearest(max));
    }

    bool CanEdit(MapPoint point) => session.State == MapEditorSessionState.Editing && Document.Contains(point);

    void Adjust(MapPoint point)
    {
        if (!MapEditorFurnitureDirection.TryToggle(session, point)) Inspected?.Invoke(point);
    }

    /// <summary>The palette's entry is put down, or the brush would go on placing that. A bare cell gives nothing.</summary>
    void PickUp(MapPoint point)
    {
        var layer = Layer == MapEditorLayer.Wall ? MapEditorLayer.Wall : MapEditorLayer.Foreground;
        var cell = Document.GetCell(point);
        if (PartOn(layer, cell).IsEmpty) return;
        selectedCell = cell;
        SelectedPaletteItem = null;
        Layer = layer;
        PickedUp?.Invoke(PartOn(layer, cell));
    }

    /// <summary>What stands on a cell goes before the cell itself, whatever the layer.</summary>
    ObjectPatchCommand? RemovalAt(MapPoint point)
    {
        if (Document.EntityAt(point) is { } entity) return new("删除实体", entity, add: false);
        return Document.MarkerAt(point) is { } marker ? new("删除标记", marker, add: false) : null;
    }

    void PlaceObject(MapPoint point)
    {
        if (SelectedPaletteItem is not { } entry) return;
        if (MapEditorEntityPlacementHandler.FaultOf(Document, entry, point) is { } fault) Refused?.Invoke(fault);
        else if (entry.Kind == EditorPlacementKind.Marker)
            session.Execute(MapEditorEntityPlacementHandler.PlaceMarker(Document, entry, point));
        else session.Execute(MapEditorEntityPlacementHandler.Place(entry, point));
    }
}
