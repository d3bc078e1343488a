namespace Thornveil.MapEditor;

public readonly record struct MapEditorPlacementPreviewCell(MapPoint Cell, bool IsValid);

/// <summary>Places blocks, furniture and walls where the game would let a player place them.</summary>
readonly struct MapEditorPlacementService(MapDocument document, TileManager tiles)
{
    public static MultiTileSnapshot RecordOf(Footprint footprint, int itemId) => new()
    {
        rootCellIndex = footprint.Root.Index,
        itemId = itemId,
        width = (short)footprint.Width,
        height = (short)footprint.Cells.DistinctBy(cell => cell.I).Count(),
        occupiedCellIndices = [.. footprint.Cells.Select(cell => cell.Index)],
    };

    public bool TryPlace(int itemId, MapPoint point, MapGesture gesture)
    {
        if (!CanPlace(itemId, point)) return false;
        if (ConfigManager.IsWall(itemId))
            gesture.SetWalls(new(point, point), ConfigManager.GetWallTypeById(itemId), ConfigManager.GetWallStateById(itemId));
        else PlaceTile(FootprintOf(itemId, point), itemId, gesture);
        return true;
    }

    public IEnumerable<MapEditorPlacementPreviewCell> BuildPreview(int itemId, MapPoint point)
    {
        bool isValid = CanPlace(itemId, point);
        return ConfigManager.IsWall(itemId)
            ? [new(point, isValid)]
            : FootprintOf(itemId, point).Cells.Select(cell => new MapEditorPlacementPreviewCell(new(cell.I, cell.J), isValid));
    }

    static void PlaceTile(Footprint footprint, int itemId, MapGesture gesture)
    {
        var tile = footprint.Tile;
        foreach (var cell in footprint.Cells) gesture.SetTile(new(cell.I, cell.J), tile.Type, tile.State);
        if (tile.IsCrossTile || TileFacingRules.KeepsFacingShape(tile.Type, tile.State))
            gesture.AddFurniture(RecordOf(footprint, itemId));
        if (MapEditorTileExtraRegistry.TryCreateDefault(footprint.Root.Index, tile.Type, out var extra)) gesture.AddExtra(extra);
    }

    bool CanPlace(int itemId, MapPoint point)
    {
        if (!document.Contains(point)) return false;
        if (ConfigManager.IsWall(itemId)) return document.GetCell(point).wallType == WallTypeConst.Empty;
        if (!tiles.CanPlaceTile(point.I, point.J, itemId)) return false;

        // The grid hears of a stroke only at its end, so the document is asked too.
        foreach (var cell in FootprintOf(itemId, point).Cells)
            if (document.GetCell(cell.I, cell.J).tileType != TileTypeConst.Empty) return false;
        return true;
    }

    Footprint FootprintOf(int tileId, MapPoint root) => Footprint.For(tiles.Grid[root.I, root.J], tileId);
}
