namespace Thornveil.MapEditor;

// Multi-cell objects and extra data. Each is reported once, with the first rule that it breaks.
public static partial class MapDocumentValidator
{
    static IEnumerable<string> MultiTileFaults(MapDocument document, ConfigManager? tables)
    {
        var taken = new HashSet<int>();
        foreach (var (key, multi) in document.MultiTiles)
        {
            string? fault = FaultOfCells(document, key, multi, taken);
            if (tables is not null) fault ??= ValidateMultiTileRuntime(document, multi, tables);
            if (fault is not null) yield return fault;
        }
    }

    static string? FaultOfCells(MapDocument document, int key, MultiTileSnapshot multi, HashSet<int> taken)
    {
        if (document.FaultOfCellIndex(key) is { } rootOutside) return rootOutside;
        if (multi.rootCellIndex != key) return "根格索引与字典键不一致";
        if (multi.occupiedCellIndices is []) return "占位格为空";
        if (!multi.occupiedCellIndices.Contains(key)) return "占位格未包含根格";

        var own = new HashSet<int>();
        foreach (int index in multi.occupiedCellIndices)
        {
            if (document.FaultOfCellIndex(index) is { } outside) return outside;
            if (!own.Add(index)) return "占位格存在重复索引";
            if (!taken.Add(index)) return "与其他跨格物件重叠";
        }
        return null;
    }

    static string? ValidateMultiTileRuntime(MapDocument document, MultiTileSnapshot multi, ConfigManager tables)
    {
        var tile = tables.TileDataMap[ConfigManager.NormalizePlaceItemId(multi.itemId)];
        if (tile.Id == 0) return $"物件配置不存在: {multi.itemId}";

        if (tile.OccupationData is not { } occupation)
        {
            // A single cell is recorded as an object only to keep the side that it faces.
            var root = document.GetCellByIndex(multi.rootCellIndex);
            bool keepsFacing = !tile.IsCrossTile && multi.occupiedCellIndices.Count == 1 && root.tileState == tile.State
                && TileFacingRules.KeepsFacingShape(root.tileType, root.tileState);
            return keepsFacing ? null : $"物件缺少有效跨格配置: {multi.itemId}";
        }

        document.GetCoordinates(multi.rootCellIndex, out int i, out int j);
        if (!occupation.Offsets.All(offset => document.Contains(i + offset.I, j + offset.J))) return "正式占位配置超出地图边界";
        HashSet<int> expected =
            [multi.rootCellIndex, .. occupation.Offsets.Select(offset => document.GetIndex(i + offset.I, j + offset.J))];
        if (!expected.SetEquals(multi.occupiedCellIndices)) return "占位格与正式配置不一致";
        return expected.Select(document.GetCellByIndex).All(cell => cell.tileType == tile.Type && cell.tileState == tile.State)
            ? null
            : "占位格内容与物件类型不一致";
    }

    static IEnumerable<string> ExtraFaults(MapDocument document, bool checkContents)
    {
        var rootOf = new Dictionary<int, int>();
        foreach (var multi in document.MultiTiles.Values)
            foreach (int index in multi.occupiedCellIndices) rootOf.TryAdd(index, multi.rootCellIndex);
        return document.Extras.Select(entry => FaultOf(entry.Key, entry.Value)).OfType<string>();

        string? FaultOf(int key, TileExtraSnapshot extra)
        {
            if (document.FaultOfCellIndex(key) is { } outside) return outside;
            if (extra.cellIndex != key) return "附加数据索引与字典键不一致";
            var cell = document.GetCellByIndex(key);
            if (cell.tileType == TileTypeConst.Empty) return "附加数据不能挂在空方块上";
            if (rootOf.GetValueOrDefault(key, key) != key) return "跨格物件附加数据只能挂在根格";
            if (!checkContents) return null;
            return MapEditorTileExtraRegistry.Validate(extra, cell.tileType, cell.tileState, out string? error) ? null : error;
        }
    }
}
