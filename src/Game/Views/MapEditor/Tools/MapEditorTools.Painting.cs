using static Thornveil.MapEditor.MapEditorToolKind;

namespace Thornveil.MapEditor;

// What the brush, the eraser and the fill do to cells, and which cells those would be.
public sealed partial class MapEditorTools
{
    MapEditorPlacementService Placement => new(Document, session.WorldHost!.TileManager);

    /// <summary>The brush places tiles and walls by the game's rules, and so paints over nothing.</summary>
    bool UsesOfficialPlacement =>
        Tool == Brush && SelectedPaletteItem is { Kind: EditorPlacementKind.Tile or EditorPlacementKind.Wall };

    /// <summary>An entry is painted as what it is, whichever layer was chosen since.</summary>
    MapEditorLayer PaintedLayer => Tool != Erase && SelectedPaletteItem is { } entry ? LayerOf(entry) : Layer;

    /// <summary>It is no part of a cell, but stands there.</summary>
    bool HoldsObject => PaintedLayer is MapEditorLayer.Entity or MapEditorLayer.Marker;

    /// <summary>The cells that a press here would touch.</summary>
    public IEnumerable<MapEditorPlacementPreviewCell> BuildPlacementPreview(MapPoint point)
    {
        if (Tool is not (Brush or Erase or RectFill) || !CanEdit(point)) return [];
        if (Tool == Erase ? RemovalAt(point) is not null : PaintedLayer == MapEditorLayer.Marker) return [new(point, true)];
        if (Tool == Brush && PaintedLayer == MapEditorLayer.Entity && SelectedPaletteItem is { } entry)
            return [new(point, MapEditorEntityPlacementHandler.FaultOf(Document, entry, point) is null)];
        if (UsesOfficialPlacement)
            return BrushAround(point).Points().SelectMany(cell => Placement.BuildPreview(SelectedPaletteItem!.Id, cell));
        if (FurnitureToErase(point) is { } piece)
            return piece.occupiedCellIndices.Select(index => new MapEditorPlacementPreviewCell(Document.PointOf(index), true));
        return BrushAround(point).Points().Select(cell => new MapEditorPlacementPreviewCell(cell, Document.Contains(cell)));
    }

    static MapEditorLayer LayerOf(EditorPaletteItem entry) => entry.Kind switch
    {
        EditorPlacementKind.Tile => MapEditorLayer.Foreground,
        EditorPlacementKind.Wall => MapEditorLayer.Wall,
        EditorPlacementKind.Water or EditorPlacementKind.Lava => MapEditorLayer.Liquid,
        EditorPlacementKind.Marker => MapEditorLayer.Marker,
        _ => MapEditorLayer.Entity,
    };

    static MapCell PartOn(MapEditorLayer layer, MapCell cell) => layer == MapEditorLayer.Wall
        ? new() { wallType = cell.wallType, wallState = cell.wallState }
        : new() { tileType = cell.tileType, tileState = cell.tileState };

    MapBox BrushAround(MapPoint point) => new MapBox(point, point).Grow(PlacesOnRelease ? 0 : BrushSize / 2);

    MultiTileSnapshot? FurnitureToErase(MapPoint point) =>
        Tool == Erase && Layer is not (MapEditorLayer.Wall or MapEditorLayer.Liquid) ? Document.FurnitureAt(point) : null;

    void ApplyBrushAt(MapPoint point, MapGesture edits)
    {
        if (UsesOfficialPlacement)
            foreach (var cell in BrushAround(point).Points()) Placement.TryPlace(SelectedPaletteItem!.Id, cell, edits);
        else if (FurnitureToErase(point) is not null) edits.SetTile(point, TileTypeConst.Empty, 0);
        else Paint(BrushAround(point), edits);
    }

    void Paint(MapBox box, MapGesture edits)
    {
        var layer = PaintedLayer;
        var paint = Tool == Erase ? default : PartOn(layer, selectedCell);

        // Painting with nothing would erase, and that is the eraser's job.
        if (Tool != Erase && layer != MapEditorLayer.Liquid && paint.IsEmpty) return;
        var tile = ConfigManager.Instance.GetTileDataByTypeAndState(paint.tileType, paint.tileState);
        byte volume = Tool == Erase ? default : byte.MaxValue;
        bool isLava = SelectedPaletteItem?.Kind == EditorPlacementKind.Lava;
        if (layer == MapEditorLayer.Liquid) edits.SetLiquids(box, isLava ? default : volume, isLava ? volume : default);
        else if (layer == MapEditorLayer.Wall) edits.SetWalls(box, paint.wallType, paint.wallState);
        else if (!tile.IsCrossTile) edits.SetTiles(box, paint.tileType, paint.tileState);
        else foreach (var point in box.Points()) Placement.TryPlace(tile.Id, point, edits);
    }
}
