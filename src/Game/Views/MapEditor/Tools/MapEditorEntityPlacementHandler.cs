namespace Thornveil.MapEditor;

/// <summary>Where items and creatures may stand, and the commands that put them and markers there.</summary>
static class MapEditorEntityPlacementHandler
{
    /// <summary>Why the entry cannot stand there; null if it can.</summary>
    public static string? FaultOf(MapDocument document, EditorPaletteItem entry, MapPoint point)
    {
        const string Full = "地图里已经放不下更多了";
        if (!document.Contains(point)) return "放置位置无效";
        if (entry.Kind == EditorPlacementKind.Marker)
            return document.Markers.Count < MapEditorConstants.MaxMarkers ? null : Full;
        if (entry.Kind is not (EditorPlacementKind.ItemEntity or EditorPlacementKind.CreatureEntity)) return "当前内容不是地图实体";
        if (document.Entities.Count >= MapEditorConstants.MaxEntities) return Full;
        if (document.EntityAt(point) is not null) return "同一格不能重复放置实体";

        bool isFree = document.GetCell(point).tileType == TileTypeConst.Empty;
        if (entry.Kind == EditorPlacementKind.CreatureEntity) return isFree ? null : "生物占位区域被方块或实体阻挡";
        if (!isFree) return "物品目标格必须为空";
        return HasGroundSupport(document, point) ? null : "物品下方需要完整方块或平台";
    }

    public static IMapEditCommand Place(EditorPaletteItem entry, MapPoint point)
    {
        bool isItem = entry.Kind == EditorPlacementKind.ItemEntity;
        var entity = new MapEntitySnapshot
        {
            guid = MapDocument.NewGuid(),
            kind = isItem ? MapEntityKind.Item : MapEntityKind.Creature,
            typeId = entry.Id,
            x = point.J + 0.5f,
            y = point.I,
            payload = isItem
                ? MapEntityPayloadCodec.CreateDefaultItemPayload(entry.Id, InventoryReceive.ResolveRewardItemCount(entry.Id, 1))
                : MapEntityPayloadCodec.CreateDefaultCreaturePayload(),
        };
        return new ObjectPatchCommand("放置实体", entity, add: true);
    }

    /// <summary>A map has one spawn point: a new one takes the place of the old.</summary>
    public static IMapEditCommand PlaceMarker(MapDocument document, EditorPaletteItem entry, MapPoint point)
    {
        var type = entry.Id == MapEditorPalette.SpawnPointId ? MapMarkerType.SpawnPoint : MapMarkerType.SectionAnchor;
        var marker = new MapMarker { guid = MapDocument.NewGuid(), type = type, i = point.I, j = point.J, name = entry.Name };
        var addition = new ObjectPatchCommand("放置地图标记", marker, add: true);
        var replaced = type == MapMarkerType.SpawnPoint ? document.Markers.FindAll(other => other.type == type) : [];
        var removals = replaced.ConvertAll(old => new ObjectPatchCommand("替换出生点", old, add: false));
        return removals is [] ? addition : new CompositeMapEditCommand("替换出生点", [.. removals, addition]);
    }

    static bool HasGroundSupport(MapDocument document, MapPoint point)
    {
        if (point.I <= 0) return false;
        var below = document.GetCell(point.I - 1, point.J);
        var tile = ConfigManager.Instance.GetTileDataByTypeAndState(below.tileType, below.tileState);
        return tile.IsPlatform || tile.IsFullBlock;
    }
}
