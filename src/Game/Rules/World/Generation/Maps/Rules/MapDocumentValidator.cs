namespace Thornveil.MapEditor;

/// <summary>The rules that a map breaks, as texts for the player, in the order found.</summary>
public sealed class MapValidationResult
{
    public List<string> Errors { get; } = [];
    public bool IsValid => Errors.Count == 0;

    /// <summary>What is wrong with many cells is said once.</summary>
    public string Summary => string.Join("；", Errors.Distinct());
}

/// <summary>Judges whether a well-formed map makes sense. It must, before it is saved or brought into a world.</summary>
public static partial class MapDocumentValidator
{
    const int MaxErrors = 100;

    /// <param name="validateRuntimeConfig">Also ask the content tables, if they are loaded.</param>
    public static MapValidationResult Validate(MapDocument? document, bool validateRuntimeConfig = true)
    {
        if (document is null) return new() { Errors = { "地图文档为空" } };
        var tables = validateRuntimeConfig && ConfigSafe.TryGetManager(out var loaded) ? loaded : null;

        var result = new MapValidationResult();
        result.Errors.AddRange(MarkerFaults(document));
        result.Errors.AddRange(EntityFaults(document, tables));
        result.Errors.AddRange(MultiTileFaults(document, tables).Select(fault => $"跨格家具数据非法: {fault}"));
        result.Errors.AddRange(ExtraFaults(document, validateRuntimeConfig).Select(fault => $"方块附加数据非法: {fault}"));
        if (tables is not null) AddUnknownTiles(document, tables, result.Errors);
        return result;
    }

    static IEnumerable<string> MarkerFaults(MapDocument document)
    {
        foreach (var marker in document.Markers)
            if (!document.Contains(marker.i, marker.j)) yield return $"地图标记越界: {marker.name}";

        int spawnPoints = document.Markers.Count(marker => marker.type == MapMarkerType.SpawnPoint);
        if (document.Manifest.workType == MapWorkType.FullWorld && spawnPoints != 1) yield return "完整地图必须且只能设置一个默认出生点";
        if (document.Manifest.workType == MapWorkType.Section && spawnPoints > 1) yield return "地图片段最多设置一个测试出生点";
    }

    static IEnumerable<string> EntityFaults(MapDocument document, ConfigManager? tables)
    {
        var cells = new HashSet<(int, int)>();
        var guids = new HashSet<string>();
        foreach (var entity in document.Entities)
        {
            var (i, j) = entity.Cell;
            if (!document.Contains(i, j)) yield return $"实体越界: {entity.typeId}";
            else if (!cells.Add((i, j))) yield return $"同一格不能堆叠多个实体: {i},{j}";
            if (entity.guid == "" || !guids.Add(entity.guid)) yield return $"地图实体标识为空或重复: {entity.typeId}";
            foreach (string fault in ValidateEntityRuntime(entity, tables)) yield return fault;
        }
    }

    static IEnumerable<string> ValidateEntityRuntime(MapEntitySnapshot entity, ConfigManager? tables)
    {
        if (!Enum.IsDefined(entity.kind)) return [$"未知地图实体类型: {(byte)entity.kind}"];
        if (!MapEntityPayloadCodec.TryDecode(entity.payload, out byte[]? record, out _, out string error))
            return [$"地图实体数据非法: {entity.typeId} / {error}"];

        if (tables is null) return [];
        if (entity.kind == MapEntityKind.Item) return ItemFaults(entity.typeId, tables.ItemDataMap[entity.typeId], record);
        return tables.CreatureDataMap.ContainsKey(entity.typeId) ? [] : [$"地图生物配置不存在: {entity.typeId}"];
    }

    static IEnumerable<string> ItemFaults(int typeId, ItemData item, byte[] record)
    {
        if (item.IsEmpty) yield return $"地图物品配置不存在: {typeId}";
        else if (record is []) yield break;
        else if (!MapEntityPayloadCodec.TryDecodeItemRuntimePayload(record, out int itemId, out int count, out string error))
            yield return $"{error}: {typeId}";
        else
        {
            if (itemId != typeId) yield return $"地图物品 payload 与 typeId 不一致: {typeId}";
            if (!MapEditorTileExtraRegistry.FitsOneStack(item, count)) yield return $"地图物品数量超出堆叠上限: {typeId} x{count}";
        }
    }

    static void AddUnknownTiles(MapDocument document, ConfigManager tables, List<string> errors)
    {
        for (int index = 0; index < document.CellCount; index++)
        {
            var cell = document.GetCellByIndex(index);
            if (cell.tileType != TileTypeConst.Empty && tables.GetTileDataByTypeAndState(cell.tileType, cell.tileState).Id == 0)
                errors.Add($"存在未知方块 type/state: {cell.tileType}/{cell.tileState}");
            if (errors.Count < MaxErrors) continue;
            errors.Add("错误过多，已停止继续校验");
            return;
        }
    }
}
