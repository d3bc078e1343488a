using static Thornveil.TileFacingRules;

namespace Thornveil.MapEditor;

/// <summary>Turns a door or a piece of furniture round, or gives a platform its next slope.</summary>
static class MapEditorFurnitureDirection
{
    public static bool TryToggle(MapEditorSession session, MapPoint point)
    {
        var document = session.Document!;
        var cell = session.WorldHost!.TileManager.Grid[point.I, point.J];
        if (UsesPlatformCycle(cell.Type, cell.State)) session.Execute(NextSlope(document, point));
        else if (KeepsFacingShape(cell.Type, cell.State)) session.Execute(Turn(cell, document.FurnitureAt(point)));
        else return false;
        return true;
    }

    static CellPatchCommand NextSlope(MapDocument document, MapPoint point)
    {
        var before = document.GetCell(point);
        var after = before with { tileState = CyclePlatformState(before.tileState) };
        return new("切换平台方向", [new(document.GetIndex(point), before, after)]);
    }

    static IMapEditCommand Turn(Cell cell, MultiTileSnapshot? recorded)
    {
        var piece = recorded ?? MapEditorPlacementService.RecordOf(Footprint.Of(cell), cell.TileId);
        var turned = piece with { shape = ToggleFlipXShape(piece.ShapeWithFacing), flipX = !piece.flipX };

        string name = UsesDoorSwing(cell.Type, cell.State) ? "切换门开向" : "切换放置物方向";
        return recorded is null
            ? new MultiTilePatchCommand(name, turned, add: true)
            : new CompositeMapEditCommand(name,
                new MultiTilePatchCommand("移除旧朝向", recorded, add: false), new MultiTilePatchCommand("写入新朝向", turned, add: true));
    }
}
