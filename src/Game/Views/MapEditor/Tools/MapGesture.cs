namespace Thornveil.MapEditor;

/// <summary>
/// The edits from one press to its release. They are in the document at once, and become one step of the history.
/// Furniture is never cut: whatever changes one of its cells takes all of it away, with what it holds.
/// </summary>
sealed class MapGesture(MapDocument document)
{
    readonly CellPatchBuilder cells = new(document);
    readonly List<IMapEditCommand> objectCommands = [];
    readonly Dictionary<int, MultiTileSnapshot> furnitureByCell = ByCell(document.MultiTiles.Values);

    public bool HasChangedObjects => objectCommands.Count > 0;

    public void SetTile(MapPoint point, short type, byte state)
    {
        var cell = document.GetCell(point);
        if (cell.tileType == type && cell.tileState == state) return;
        if (furnitureByCell.TryGetValue(document.GetIndex(point), out var piece)) RemoveFurniture(piece);
        RemoveExtra(document.GetIndex(point));
        WriteTile(point, type, state);
    }

    public void SetCell(MapPoint point, MapCell cell)
    {
        SetTile(point, cell.tileType, cell.tileState);
        cells.SetCell(point.I, point.J, cell);
    }

    /// <summary>Only the few cells that have a record are taken one by one.</summary>
    public void SetTiles(MapBox box, short type, byte state)
    {
        foreach (var point in RecordedCellsIn(box)) SetTile(point, type, state);
        cells.Repaint(box, cell => cell with { tileType = type, tileState = state });
    }

    public void SetWalls(MapBox box, short type, byte state) =>
        cells.Repaint(box, cell => cell with { wallType = type, wallState = state });

    public void SetLiquids(MapBox box, byte water, byte lava) =>
        cells.Repaint(box, cell => cell with { waterVolume = water, lavaVolume = lava });

    /// <summary>Those that belong to furniture or hold something.</summary>
    public List<MapPoint> RecordedCellsIn(MapBox box) =>
        [.. furnitureByCell.Keys.Concat(document.Extras.Keys).Select(document.PointOf).Where(box.Contains)];

    /// <summary>The record of a piece whose cells are painted.</summary>
    public void AddFurniture(MultiTileSnapshot piece)
    {
        Do(new MultiTilePatchCommand("放置跨格家具", piece, add: true));
        foreach (int index in piece.occupiedCellIndices) furnitureByCell[index] = piece;
    }

    public void AddExtra(TileExtraSnapshot extra) => Do(new TileExtraPatchCommand("初始化交互数据", extra.cellIndex, null, extra));

    public void Shift(MapEntitySnapshot entity, int rows, int columns)
    {
        Do(new ObjectPatchCommand("移走实体", entity, add: false));
        Do(new ObjectPatchCommand("放下实体", entity with { x = entity.x + columns, y = entity.y + rows }, add: true));
    }

    public void Shift(MapMarker marker, int rows, int columns)
    {
        Do(new ObjectPatchCommand("移走标记", marker, add: false));
        Do(new ObjectPatchCommand("放下标记", marker with { i = marker.i + rows, j = marker.j + columns }, add: true));
    }

    public void Do(IMapEditCommand command)
    {
        command.Execute(document);
        objectCommands.Add(command);
    }

    /// <summary>Null when nothing has changed.</summary>
    public IMapEditCommand? Build(string name)
    {
        var painted = cells.Build(name);
        IMapEditCommand[] commands = painted.Count > 0 ? [painted, .. objectCommands] : [.. objectCommands];
        return commands.Length > 1 ? new CompositeMapEditCommand(name, commands) : commands.FirstOrDefault();
    }

    static Dictionary<int, MultiTileSnapshot> ByCell(IEnumerable<MultiTileSnapshot> pieces)
    {
        var byCell = new Dictionary<int, MultiTileSnapshot>();
        foreach (var piece in pieces)
            foreach (int index in piece.occupiedCellIndices.Append(piece.rootCellIndex)) byCell.TryAdd(index, piece);
        return byCell;
    }

    void RemoveFurniture(MultiTileSnapshot piece)
    {
        RemoveExtra(piece.rootCellIndex);
        foreach (int index in piece.occupiedCellIndices.Append(piece.rootCellIndex))
        {
            furnitureByCell.Remove(index);
            if (document.Contains(document.PointOf(index))) WriteTile(document.PointOf(index), TileTypeConst.Empty, 0);
        }
        Do(new MultiTilePatchCommand("删除跨格家具", piece, add: false));
    }

    void RemoveExtra(int index)
    {
        if (document.Extras.TryGetValue(index, out var extra)) Do(new TileExtraPatchCommand("删除交互数据", index, extra, null));
    }

    void WriteTile(MapPoint point, short type, byte state) =>
        cells.SetCell(point.I, point.J, document.GetCell(point) with { tileType = type, tileState = state });
}
