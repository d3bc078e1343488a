namespace Thornveil.MapEditor;

/// <summary>A resized copy, and how much did not fit into it.</summary>
public sealed record MapResizeResult(
    MapDocument Document, int DroppedExtras, int DroppedMultiTiles, int DroppedEntities, int DroppedMarkers)
{
    public bool HasDroppedContent => DroppedExtras + DroppedMultiTiles + DroppedEntities + DroppedMarkers > 0;

    /// <summary>What to tell the player; null when nothing was dropped.</summary>
    public string? BuildDropSummary()
    {
        if (!HasDroppedContent) return null;
        (string Name, int Count)[] losses =
            [("跨格物件", DroppedMultiTiles), ("实体", DroppedEntities), ("标记", DroppedMarkers), ("附加数据", DroppedExtras)];
        return "已裁切越界内容：" + string.Join("、", from loss in losses where loss.Count > 0 select $"{loss.Name} {loss.Count}");
    }
}

public sealed partial class MapDocument
{
    /// <summary>The bottom-left cell stays where it is. Furniture is kept whole or dropped whole.</summary>
    public static MapResizeResult CloneResized(MapDocument source, int newWidth, int newHeight) =>
        Clone(source, newWidth, newHeight, storage: null);

    /// <summary>A copy that keeps its cells in the given array, which has one for each of this map's.</summary>
    public MapDocument CloneInto(MapCell[] storage) => Clone(this, Width, Height, storage).Document;

    static MapResizeResult Clone(MapDocument source, int newWidth, int newHeight, MapCell[]? storage)
    {
        ArgumentNullException.ThrowIfNull(source);
        var copy = new MapDocument(source.Manifest with
        {
            width = newWidth,
            height = newHeight,
            cellsSha256 = "",
            objectsSha256 = "",
            packageFileName = "",
        }, storage);
        copy.TouchModifiedTime();
        if (!copy.Contains(copy.Manifest.spawnI, copy.Manifest.spawnJ))
            copy.Manifest.spawnI = copy.Manifest.spawnJ = MapPackageManifest.NoSpawn;

        for (int i = 0; i < Math.Min(source.Height, newHeight); i++)
            Array.Copy(source.cells, i * source.Width, copy.cells, i * newWidth, Math.Min(source.Width, newWidth));

        // The part of a dropped piece that would fit goes too, with what the piece held.
        var cutOff = source.MultiTiles.Values.Where(multi => !FitsWhole(multi))
            .SelectMany(multi => multi.occupiedCellIndices).Where(index => Fits(index)).ToHashSet();
        foreach (int index in cutOff.Select(Moved)) copy.cells[index] = copy.cells[index] with { tileType = 0, tileState = 0 };

        copy.ReplaceSparseData(
            from extra in source.Extras
            where Fits(extra.Key) && !cutOff.Contains(extra.Key)
            select extra.Value.Copy() with { cellIndex = Moved(extra.Key) },
            from multi in source.MultiTiles.Values
            where FitsWhole(multi)
            select multi with
            {
                rootCellIndex = Moved(multi.rootCellIndex),
                occupiedCellIndices = multi.occupiedCellIndices.ConvertAll(Moved),
            },
            from entity in source.Entities
            where copy.Contains(entity.Cell.I, entity.Cell.J)
            select entity with { payload = [.. entity.payload] },
            from marker in source.Markers
            where copy.Contains(marker.i, marker.j)
            select marker with { payload = [.. marker.payload] });

        return new(copy, source.Extras.Count - copy.Extras.Count, source.MultiTiles.Count - copy.MultiTiles.Count,
            source.Entities.Count - copy.Entities.Count, source.Markers.Count - copy.Markers.Count);

        bool Fits(int index, int rows = 1, int columns = 1) =>
            index >= 0 && copy.Contains(index / source.Width + rows - 1, index % source.Width + columns - 1);

        bool FitsWhole(MultiTileSnapshot multi) => multi.occupiedCellIndices is []
            ? Fits(multi.rootCellIndex, Math.Max(1, (int)multi.height), Math.Max(1, (int)multi.width))
            : Fits(multi.rootCellIndex) && multi.occupiedCellIndices.All(index => Fits(index));

        int Moved(int index) => index / source.Width * newWidth + index % source.Width;
    }
}
